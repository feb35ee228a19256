/*
 * Runs TcpClient against real sockets on the loopback interface and checks which events its
 * listener gets. The fixture's listener turns the events into a string of letters and collects the
 * received bytes, so a test compares the whole history of its connections at once. The servers do
 * nothing by themselves: a test hands their polling to pollServers before it waits with
 * waitUntil() or runFor(). The tests cover large transfers, closing from either side, the time
 * limit for connecting, and clients that vanish while their listener runs.
 */
#include <netinet/in.h>
#include <sys/socket.h>

#include <optional>

#include "engine/net/TcpClient.h"
#include "peer/net/TcpServer.h"
#include "test/EngineFixture.h"

namespace {

class Owner : public Object {};

class NetTcp : public EngineFixture {
 protected:
  using Event = TcpClient::Event;

  // Logs the events of a connection as letters: c(onnected), d(ata), e(nd), f(ailed).
  TcpClient::Listener eventLogger() {
    return [this](Event event, std::string_view bytes) {
      // The value of the event is the index into "cdef". Data events in a row add a single d,
      // because the number of pieces in which a stream arrives can't be predicted.
      if (event != Event::Data || !events.ends_with('d')) events += "cdef"[int(event)];
      received += bytes;
    };
  }
  Ref<TcpClient> open(int port, const Object* owner = nullptr) {
    return make<TcpClient>("127.0.0.1", port, owner, eventLogger());
  }

  std::string events, received;
};

TEST_F(NetTcp, SendsMoreThanSocketBufferHolds) {
  TcpServer server;
  pollServers = [&] { server.poll(); };
  server.onData = [&](int client, std::string_view bytes) { server.send(client, bytes); };
  auto client = make<TcpClient>("localhost", server.port(), nullptr, eventLogger());
  client->send("dropped: there is no connection yet");
  ASSERT_TRUE(waitUntil([&] { return client->isConnected(); }));

  std::string sent(20'000'000, ' ');
  // The bytes vary with their position, so that misplaced data shows: i = 16 gives 256 >> 7 = 2.
  for (size_t i = 0; i < sent.size(); ++i) sent[i] = char(i * i >> 7);
  client->send(sent);
  ASSERT_TRUE(waitUntil([&] { return received.size() >= sent.size(); }));
  EXPECT_TRUE(received == sent);
  EXPECT_EQ(events, "cd");
}

TEST_F(NetTcp, BothSidesCanClose) {
  TcpServer server;
  pollServers = [&] { server.poll(); };
  int closed = 0;
  server.onConnected = [&](int client) {
    server.send(client, "last words");
    // Clients are numbered from 1, so the server ends the first connection and leaves the second
    // one to the client.
    if (client == 1) server.close(client);
  };
  server.onClosed = [&](int client) { closed = client; };

  auto first = open(server.port());
  ASSERT_TRUE(waitUntil([&] { return events == "cde"; })) << events;
  EXPECT_EQ(received, "last words");
  EXPECT_FALSE(first->isConnected());
  first->send("into the void");

  auto second = open(server.port());
  ASSERT_TRUE(waitUntil([&] { return events == "cdecd"; })) << events;
  second->close();
  ASSERT_TRUE(waitUntil([&] { return closed == 2; }));
  runFor(4);
  EXPECT_EQ(events, "cdecd") << "After close() there must be no more events.";
}

TEST_F(NetTcp, GivesUpAfterThreeSeconds) {
  // The temporary server is gone at the end of this line, which frees its port.
  int port = TcpServer().port();  // nothing listens there now
  // A host that never answers: its queue of connections is full.
  Socket silent(socket(AF_INET, SOCK_STREAM, 0));
  // The port stays 0, so bind() picks a free one, and getsockname() reads it back.
  sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
  socklen_t size = sizeof address;
  bind(silent.handle(), (sockaddr*)&address, size);
  listen(silent.handle(), 0);
  getsockname(silent.handle(), (sockaddr*)&address, &size);
  std::vector<Socket> callers;
  for (int i = 0; i < 4; ++i) {
    auto& caller = callers.emplace_back(socket(AF_INET, SOCK_STREAM, 0));
    connect(caller.handle(), (sockaddr*)&address, size);
  }

  // Even a refused connection must not fail before the three seconds are over, because the client
  // keeps trying. The late server below depends on this.
  for (int unreachable : {port, int(ntohs(address.sin_port))}) {
    events.clear();
    double began = steadySeconds();
    auto client = open(unreachable);
    ASSERT_TRUE(waitUntil([&] { return !events.empty(); }));
    EXPECT_NEAR(steadySeconds() - began, 3, 0.1);
    runFor(4);
    EXPECT_EQ(events, "f");
  }

  events.clear();
  auto patient = open(port);
  runFor(2);
  TcpServer late(port);
  pollServers = [&] { late.poll(); };
  EXPECT_TRUE(waitUntil([&] { return events == "c"; }))
      << "A server that starts in time must be reached.";
}

TEST_F(NetTcp, ClosesWithItsOwnerAndInsideItsEvents) {
  TcpServer server;
  pollServers = [&] { server.poll(); };
  int closed = 0;
  server.onConnected = [&](int client) { server.send(client, "hello"); };
  server.onClosed = [&](int) { ++closed; };

  auto owner = make<Owner>();
  auto owned = open(server.port(), owner.get());
  ASSERT_TRUE(waitUntil([&] { return events == "cd"; }));
  // This closes the connection although the test still holds a reference to the client.
  owner = nullptr;
  EXPECT_TRUE(waitUntil([&] { return closed == 1; }));

  // More data is waiting than one event contains, and the first event closes the connection.
  server.onConnected = [&](int client) { server.send(client, std::string(1'000'000, 'x')); };
  owner = make<Owner>();
  for (bool byOwner : {false, true}) {
    int runs = 0;
    Ref<TcpClient> brief;
    auto listener = [&](Event event, std::string_view) {
      if (event != Event::Data) return;
      ++runs;
      if (byOwner)
        owner = nullptr;
      else
        brief = nullptr;
    };
    brief = make<TcpClient>("127.0.0.1", server.port(), owner.get(), listener);
    // The count goes on from the 1 above: 2 in the first round, 3 in the second.
    EXPECT_TRUE(waitUntil([&] { return closed == 2 + byOwner; }));
    EXPECT_EQ(runs, 1);
  }
}

}  // namespace
