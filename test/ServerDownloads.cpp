// Downloads, with all kinds of network errors and replies.
#include "engine/file/Files.h"
#include "module/sdk/network/DownloadManager.h"
#include "test/ServerFixture.h"

namespace {

class ServerDownloads : public ServerFixture {
 protected:
  void SetUp() override {
    start();
    serve = [this] { web.poll(); };
  }
  void download(const std::string& path, int retry = 2, const Object* owner = nullptr) {
    outcome.clear();
    requests = 0;
    host.calls.clear();
    downloadManager().startDownload(
        {.url = web.address() + "/x", .path = path, .retry = retry}, owner,
        [this](bool arrived) { outcome += arrived ? "arrived" : "failed"; });
  }
  std::string errors() {
    std::string all;
    for (const auto& call : host.calls)
      if (call.operation == "recordUpgradeError")
        for (const char* code : {"curl_code", "response_code"})
          if (call.arguments.has(code)) all += code;
    return all;
  }

  std::vector<HttpServer::Response> answers;  // the last one is repeated
  size_t requests = 0;
  HttpServer web{[this](const auto&) { return answers[std::min(requests++, answers.size() - 1)]; }};
  std::string outcome;
};

TEST_F(ServerDownloads, EndOnceAndReportFailures) {
  const HttpServer::Response whole{.body = "body"}, broken{.body = "body", .breakOff = 1},
      part{.status = 206, .body = "body"}, none{.status = 404, .body = "sorry"},
      moved{.status = 302};
  files().write("temp/taken/file", "");
  const struct {
    const char* what;
    std::vector<HttpServer::Response> answers;
    const char* path;
    int retry;
    const char *outcome, *errors;
    size_t requests;
    double seconds;  // at the least
  } cases[] = {
      {"at once", {whole}, "temp/x", 2, "arrived", "", 1, 0},
      {"the part is the whole file", {part}, "temp/x", 2, "arrived", "", 1, 0},
      {"the third time", {broken, broken, whole}, "temp/x", 2, "arrived", "", 3, 4},
      {"never", {broken}, "temp/x", 2, "failed", "curl_code", 3, 4},
      {"no second try", {broken}, "temp/x", 0, "failed", "curl_code", 1, 0},
      {"not there", {none}, "temp/x", 2, "failed", "response_code", 1, 0},
      {"redirected for a while", {moved, moved, whole}, "temp/x", 0, "arrived", "", 3, 20},
      {"a folder is in the way", {whole}, "temp/taken", 9, "failed", "curl_code", 1, 0},
  };
  for (const auto& expected : cases) {
    SCOPED_TRACE(expected.what);
    files().remove("temp/x");
    answers = expected.answers;
    const double began = steadySeconds();
    download(expected.path, expected.retry);
    ASSERT_TRUE(waitUntil([&] { return !outcome.empty(); }, 60));
    EXPECT_GE(steadySeconds() - began, expected.seconds);
    runFor(5);
    EXPECT_EQ(outcome, expected.outcome);
    EXPECT_EQ(errors(), expected.errors);
    EXPECT_EQ(requests, expected.requests);
    EXPECT_EQ(files().exists("temp/x"), outcome == "arrived");
  }
}

TEST_F(ServerDownloads, EndWithTheirOwner) {
  answers = {{.body = "body", .breakOff = 1}};
  auto owner = make<Node>();
  download("temp/x", 9, owner.get());
  ASSERT_TRUE(waitUntil([&] { return requests == 2; }));
  owner = nullptr;
  runFor(10);
  EXPECT_EQ(requests, 2u);
  EXPECT_EQ(outcome, "");
}

}  // namespace
