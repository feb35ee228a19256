/*
 * Checks the HTTP client against a small server in the same process. Typically a test fills in the
 * answer, sends a request with ask(), and compares the reply and the request as the server saw it.
 * Both sides advance only while the test waits, because the fixture polls the server then. Tests
 * about proxies, cancelling or broken connections call http() directly, as they need their own
 * URL, owner or callback.
 */
#include "engine/core/Text.h"
#include "engine/net/Http.h"
#include "peer/net/HttpServer.h"
#include "test/EngineFixture.h"

namespace {

// Needs no members: the test only destroys it, to see its request end with it.
class Owner : public Object {};

class NetHttp : public EngineFixture {
 protected:
  using Request = HttpServer::Request;

  NetHttp() {
    pollServers = [this] { server.poll(); };
  }

  // Puts the server's address before the url, so tests give only a path. The request is a copy, so
  // a caller can use the same one twice. If no reply comes, the check fails and the caller gets a
  // substitute.
  HttpReply ask(HttpRequest request) {
    request.url = server.address() + request.url;
    std::optional<HttpReply> result;
    http().send(request, nullptr, [&](const HttpReply& reply) { result = reply; });
    EXPECT_FALSE(result) << "The callback must not run inside send().";
    EXPECT_TRUE(waitUntil([&] { return result.has_value(); }));
    return result.value_or(HttpReply{"no answer"});
  }

  Request seen;  // the latest
  HttpServer::Response answer;
  // Declared last and so destroyed first, while the two members that its handler uses still exist.
  // The answer is read anew for each request.
  HttpServer server{[this](const Request& request) {
    seen = request;
    return answer;
  }};
};

TEST_F(NetHttp, SendsRequestAndGetsReply) {
  answer = {.status = 404, .body = "no such thing", .headerLines = {"X-Zone: 7 "}};
  // A 404 is a reply, not an error. The space in the path becomes %20, and the semicolon %3B, as
  // it would otherwise separate two cookies.
  auto reply =
      ask({.url = "/a b?channel=1", .headers = {"X-Kind: fish", ""}, .cookies = {{"id", "a;b"}}});
  EXPECT_EQ(reply.errorText, "");
  EXPECT_EQ(reply.status, 404);
  EXPECT_EQ(reply.body, "no such thing");
  EXPECT_EQ(reply.headers["x-zone"], "7");
  EXPECT_EQ(seen.method + " " + seen.path + " " + seen.query, "GET /a%20b channel=1");
  EXPECT_EQ(seen.headers["x-kind"], "fish");
  EXPECT_EQ(seen.headers["cookie"], "id=a%3Bb");

  ask({.method = HttpMethod::Post, .body = "{\"raw\": 1}"});
  EXPECT_EQ(seen.method + seen.body, "POST{\"raw\": 1}");
  ask({.method = HttpMethod::Post, .form = {{"name", "金 & co"}, {"count", 2}}});
  // The three UTF-8 bytes of the first character are escaped one by one, and a space becomes %20,
  // not a plus sign.
  EXPECT_EQ(seen.body, "name=%E9%87%91%20%26%20co&count=2");

  files().write("head.png", "PNG bytes");
  ask({.method = HttpMethod::Post,
       .form = {{"uid", 5}},
       .uploadFieldName = "photo",
       .uploadPath = files().find("head.png")});
  for (auto part :
       {"name=\"uid\"\r\n\r\n5\r\n", "name=\"photo\"; filename=\"head.png\"", "PNG bytes"})
    EXPECT_NE(seen.body.find(part), std::string::npos) << part << " in " << seen.body;
}

TEST_F(NetHttp, ProxyIsNotUsedForThisMachine) {
  const std::string port = server.address().substr(server.address().rfind(':'));
  const struct {
    std::string host;
    const char *exceptions, *path;  // the path that the proxy or the server gets
  } cases[] = {{"127.0.0.1" + port, "", "/x"},
               {"localhost" + port, "game.example", "/x"},
               {"[::1]" + port, "", ""},  // nothing listens there
               {"127.0.0.2:9", "", "http://127.0.0.2:9/x"},
               {"127.0.0.2:9", "game.example,127.0.0.2", ""},
               {"127.0.0.2:9", "*", ""}};
  const std::string previousProxy = std::getenv("http_proxy");
  setenv("http_proxy", server.address().c_str(), 1);
  for (const auto& [host, exceptions, path] : cases) {
    setenv("no_proxy", exceptions, 1);
    // Otherwise the path of the previous case could pass for this one.
    seen = {};
    bool isOver = false;
    http().send({.url = "http://" + host + "/x"}, nullptr, [&](const auto&) { isOver = true; });
    EXPECT_TRUE(waitUntil([&] { return isOver; }));
    EXPECT_EQ(seen.path, path) << host << " " << exceptions;
  }
  // The environment belongs to the whole process, so later tests would see these values.
  unsetenv("no_proxy");
  setenv("http_proxy", previousProxy.c_str(), 1);
}

TEST_F(NetHttp, KeepsCookies) {
  answer.headerLines = {"Set-Cookie: session=s1; Path=/"};
  ask({});
  // The second reply sets no cookie, and the request names only its own, so session must come from
  // the client's memory.
  answer = {};
  ask({.cookies = {{"mine", 1}}});
  EXPECT_NE(seen.headers["cookie"].find("session=s1"), std::string::npos);
  EXPECT_NE(seen.headers["cookie"].find("mine=1"), std::string::npos);
}

TEST_F(NetHttp, SavesOnlyCompleteBodies) {
  files().write("update/game.zip", "old");
  files().write("update/game.zip.20.part", "of a program that was killed");
  // Dated back by an hour, so that the leftover counts as abandoned. The number of files at the
  // end shows that it was deleted.
  std::filesystem::last_write_time(
      testFolder + "update/game.zip.20.part",
      std::filesystem::file_time_type::clock::now() - std::chrono::hours(1));
  auto saved = [] { return files().read("update/game.zip").value_or("none"); };
  std::string body(5'000'000, 'x');
  std::vector<int64_t> steps;
  HttpRequest request{.savePath = "update/game.zip",
                      .onProgress = [&](int64_t received, int64_t total) {
                        EXPECT_EQ(total, int64_t(body.size()));
                        steps.push_back(received);
                      }};

  // The connection ends after 2,500,000 of 5,000,000 bytes, so the old file must stay.
  answer = {.body = body, .closeAfterBytes = body.size() / 2};
  auto reply = ask(request);
  EXPECT_NE(reply.errorText, "");
  EXPECT_NE(reply.errorCode, 0);
  EXPECT_EQ(saved(), "old");

  steps.clear();
  answer = {.body = body};
  reply = ask(request);
  EXPECT_EQ(reply.errorText, "");
  EXPECT_TRUE(saved() == body);
  EXPECT_GT(steps.size(), 1u);
  EXPECT_TRUE(std::is_sorted(steps.begin(), steps.end()));
  EXPECT_EQ(steps.back(), int64_t(body.size()));

  // The first page has 5 bytes where 3 are allowed, the second breaks off after 9. The redirect is
  // returned as it is, not followed.
  const HttpServer::Response errorPages[] = {{.status = 500, .body = "sorry"},
                                             {.status = 404, .body = body, .closeAfterBytes = 9},
                                             {.status = 302, .headerLines = {"Location: /"}}};
  for (const HttpServer::Response& errorPage : errorPages) {
    answer = errorPage;
    reply = ask({.savePath = "update/game.zip", .maxBodyBytes = 3});
    EXPECT_EQ(reply.errorText, "")
        << "An error page is a reply, even if it is too long or incomplete.";
    EXPECT_EQ(reply.status, answer.status);
    EXPECT_TRUE(saved() == body);
  }

  answer = {};
  EXPECT_EQ(ask({.savePath = "update/empty"}).errorText, "");
  EXPECT_EQ(files().read("update/empty"), "");
  // game.zip is a file, so nothing can be saved below it.
  EXPECT_NE(ask({.savePath = "update/game.zip/inside-a-file"}).errorText, "");
  EXPECT_EQ(files().list("update").size(), 2u) << "Incomplete files must be deleted.";
}

TEST_F(NetHttp, ContinuesInBackground) {
  director().enterBackground();
  answer = {.body = "there"};
  EXPECT_EQ(ask({}).body, "there");
}

TEST_F(NetHttp, FailsWithAReason) {
  answer.delay = 10;
  double began = steadySeconds();
  // The request's own limit of 2 seconds ends it before the delay of 10. The next one sets none
  // and ends after the default of 15.
  EXPECT_NE(ask({.timeout = 2}).errorText, "");
  EXPECT_NEAR(steadySeconds() - began, 2, 0.1);

  answer.delay = 100;  // accepts the connection, but sends nothing
  began = steadySeconds();
  EXPECT_NE(ask({}).errorText, "");
  EXPECT_NEAR(steadySeconds() - began, 15, 0.1);

  // The temporary server is gone after this statement, so nobody listens on its port.
  int nobody = TcpServer().port();
  for (auto url : {textf("http://127.0.0.1:%d/", nobody), "file://" + testFolder, std::string()}) {
    std::string failed;
    http().send({.url = url}, nullptr, [&](const HttpReply& reply) { failed = reply.errorText; });
    EXPECT_TRUE(waitUntil([&] { return !failed.empty(); })) << url;
  }
}

TEST_F(NetHttp, TooLongReplyFails) {
  // These 17,825,792 bytes exceed the default limit. The same number given as the limit lets the
  // body pass, so the limit itself is still allowed.
  answer = {.body = std::string(17 << 20, 'x')};
  for (const char* file : {"", "long"}) {
    EXPECT_EQ(ask({.savePath = file}).errorText, "the response is too long");
    EXPECT_TRUE(files().list("").empty());
    EXPECT_EQ(ask({.savePath = file, .maxBodyBytes = 17 << 20}).errorText, "");
  }
  EXPECT_EQ(files().size("long"), 17 << 20);
}

// The connection was left open by an earlier reply, and breaks when the order is sent.
TEST_F(NetHttp, PostIsSentOnlyOnce) {
  int arrived = 0;
  TcpServer store;
  // Counts pieces of data, which equals requests as long as each arrives in one piece. The first
  // gets a complete reply and the connection stays open for the second.
  store.onData = [&](int client, std::string_view) {
    if (++arrived == 1) return store.send(client, "HTTP/1.1 200 -\r\nContent-Length: 0\r\n\r\n");
    store.close(client);
  };
  pollServers = [&] { store.poll(); };
  for (const bool isLost : {false, true}) {
    std::optional<HttpReply> result;
    http().send({.url = textf("http://127.0.0.1:%d/", store.port()),
                 .method = HttpMethod::Post,
                 .body = "order"},
                nullptr, [&](const HttpReply& reply) { result = reply; });
    ASSERT_TRUE(waitUntil([&] { return result.has_value(); }));
    EXPECT_EQ(!result->errorText.empty(), isLost);
  }
  // An order sent again after the break would make this 3.
  EXPECT_EQ(arrived, 2);
}

TEST_F(NetHttp, CancelledRequestsHaveNoCallback) {
  // With a delay of one second, the first two requests are cancelled after 0.5, before their
  // replies begin. The third gets its reply and cancels itself at the first progress.
  answer = {.body = std::string(5'000'000, 'x'), .delay = 1};
  int callbackCount = 0;
  auto count = [&](const HttpReply&) { ++callbackCount; };
  auto owner = make<Owner>();
  http().send({.url = server.address()}, owner.get(), count);
  auto cancelled = http().send({.url = server.address()}, nullptr, count);
  HttpId cancelsItself = 0;
  cancelsItself =
      http().send({.url = server.address(),
                   .savePath = "half",
                   .onProgress = [&](int64_t, int64_t) { http().cancel(cancelsItself); }},
                  nullptr, count);
  runFor(0.5);
  owner = nullptr;
  http().cancel(cancelled);
  EXPECT_TRUE(waitUntil([&] { return !http().isRunning(cancelsItself); }));
  // Longer than the delay, so a reply that still got through would be counted.
  runFor(2);
  EXPECT_EQ(callbackCount, 0);
  EXPECT_TRUE(files().list("").empty());
}

}  // namespace
