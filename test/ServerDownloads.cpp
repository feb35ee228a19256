// Downloads, with all kinds of network errors and replies.
#include "engine/file/Files.h"
#include "module/sdk/network/DownloadManager.h"
#include "test/ServerFixture.h"

namespace {

// Sends downloads to a local web server that replies from a list, and checks how they end and what
// they report. SetUp() has this server polled instead of the game servers. A test fills answers
// and then calls download(), which clears the previous results; the callback appends to outcome,
// so a second ending would show as "arrivedarrived".
class ServerDownloads : public ServerFixture {
 protected:
  void SetUp() override {
    startApp();
    pollServers = [this] { web.poll(); };
  }
  void download(const std::string& path, int maxRetries = 2, const Object* owner = nullptr) {
    outcome.clear();
    requests = 0;
    host.calls.clear();
    downloadManager().startDownload(
        {.url = web.address() + "/x", .path = path, .maxRetries = maxRetries}, owner,
        [this](bool arrived) { outcome += arrived ? "arrived" : "failed"; });
  }
  std::string errors() {
    std::string codes;
    for (const auto& call : host.calls)
      if (call.operation == "recordUpgradeError")
        for (const char* code : {"curl_code", "response_code"})
          if (call.arguments.has(code)) codes += code;
    return codes;
  }

  std::vector<HttpServer::Response> answers;  // the last one is repeated
  size_t requests = 0;
  // With a list of three, the fourth request gets the third answer again. The list must not be
  // empty, since its size minus one would wrap around.
  HttpServer web{[this](const auto&) { return answers[std::min(requests++, answers.size() - 1)]; }};
  std::string outcome;
};

TEST_F(ServerDownloads, EndOnceAndReportFailures) {
  const HttpServer::Response complete{.body = "body"}, broken{.body = "body", .closeAfterBytes = 1},
      partial{.status = 206, .body = "body"}, missing{.status = 404, .body = "sorry"},
      moved{.status = 302};
  // Makes temp/taken a folder, so a download to that path fails locally and is not repeated,
  // despite nine allowed retries.
  files().write("temp/taken/file", "");
  // Redirects don't use up retries: the redirected row arrives with its third request although no
  // retry is allowed.
  const struct {
    const char* description;
    std::vector<HttpServer::Response> answers;
    const char* path;
    int retry;
    const char *outcome, *errors;
    size_t requests;
    double seconds;  // at the least
  } cases[] = {
      {"at once", {complete}, "temp/x", 2, "arrived", "", 1, 0},
      {"the part is the whole file", {partial}, "temp/x", 2, "arrived", "", 1, 0},
      {"the third time", {broken, broken, complete}, "temp/x", 2, "arrived", "", 3, 4},
      {"never", {broken}, "temp/x", 2, "failed", "curl_code", 3, 4},
      {"no second try", {broken}, "temp/x", 0, "failed", "curl_code", 1, 0},
      {"not there", {missing}, "temp/x", 2, "failed", "response_code", 1, 0},
      {"redirected for a while", {moved, moved, complete}, "temp/x", 0, "arrived", "", 3, 20},
      {"a folder is in the way", {complete}, "temp/taken", 9, "failed", "curl_code", 1, 0},
  };
  for (const auto& row : cases) {
    SCOPED_TRACE(row.description);
    // A file left by the previous row would make a failed download look as if it had arrived.
    files().remove("temp/x");
    answers = row.answers;
    const double startTime = steadySeconds();
    download(row.path, row.retry);
    ASSERT_TRUE(waitUntil([&] { return !outcome.empty(); }, 60));
    EXPECT_GE(steadySeconds() - startTime, row.seconds);
    // Gives a late request or a second ending time to show up before the results are compared.
    runFor(5);
    EXPECT_EQ(outcome, row.outcome);
    EXPECT_EQ(errors(), row.errors);
    EXPECT_EQ(requests, row.requests);
    EXPECT_EQ(files().exists("temp/x"), outcome == "arrived");
  }
}

TEST_F(ServerDownloads, EndWithTheirOwner) {
  answers = {{.body = "body", .closeAfterBytes = 1}};
  auto owner = make<Node>();
  download("temp/x", 9, owner.get());
  ASSERT_TRUE(waitUntil([&] { return requests == 2; }));
  // Dropping the owner between two tries must end the download, with no further request and no
  // callback.
  owner = nullptr;
  runFor(10);
  EXPECT_EQ(requests, 2u);
  EXPECT_EQ(outcome, "");
}

}  // namespace
