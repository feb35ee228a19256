/*
 * Checks what logging hides and where it writes. One test turns a value full of secrets into text
 * and searches that text for leaks. The other stores a configuration for each row, restarts the
 * app with it, logs one info line and one network message, and compares both the log file and the
 * console.
 */
#include "engine/file/Files.h"
#include "module/sdk/util/VQLog.h"
#include "test/ServerFixture.h"

namespace {

// Whatever must be hidden is the same word, so one search finds a leak at any depth. The key
// "name" occurs twice: it stays readable at the top but is masked inside "parcel".
const Value kLogin{
    {"playerId", 7},
    {"newPw", "secret"},
    {"codes", Value::list({Value{{"exchangeCode", "secret"}, {"count", 2}}})},
    {"thirdLogin", Value{{"params", Value::list({"secret"})}}},
    {"parcel", Value{{"name", "secret"}, {"address", "secret"}, {"weChat", "secret"}}},
    {"realName", "secret"},
    {"identityCard", "secret"},
    {"receipt", "secret"},
    {"accessToken", "secret"},
    {"name", "Ann"},
    {"body", std::string("\x01\x02", 2)},
};

TEST(VQLogMask, SecretsAreMasked) {
  const std::string line = maskedText(kLogin);
  EXPECT_EQ(line.find("secret"), line.npos) << line;
  for (const char* part :
       {"playerId: 7", "newPw: \"***\"", "count: 2", "name: \"Ann\"", "<2 bytes>"})
    EXPECT_NE(line.find(part), line.npos) << part << " in " << line;
}

using VQLogSwitches = ServerFixture;

TEST_F(VQLogSwitches, DecideWhatIsLoggedWhere) {
  // An entry counts only with its comma and a plain line feed. The rows with \r\n or without the
  // comma write no file although both settings are on, because unrecognized text still overrides
  // the settings.
  const struct {
    const char* entries;  // of VQLogConfig.txt; if there are any, the settings are ignored
    bool output, toFile;  // the settings
    const char* written;  // to the file
    int console;          // lines
  } cases[] = {
      {"", false, false, "", 1},
      {"", true, false, "", 1},
      {"", true, true, "[I] hello\n[MSG] [REQ]: [MSGID] [5]: {id: 1}\n", 0},
      {"#OpenLog#,\n#SaveToFile#,\n", false, false,
       "[I] hello\n[MSG] [REQ]: [MSGID] [5]: {id: 1}\n", 0},
      {"#OpenLog#,\r\n#SaveToFile#,\r\n", true, true, "", 1},
      {"#SaveToFile#,\n", true, true, "[MSG] [REQ]: [MSGID] [5]: {id: 1}\n", 1},
      {"#SaveToFile#", true, true, "", 1},
      {"#MsgOn#,\n", true, true, "", 2},
  };
  for (const auto& [entries, output, toFile, written, console] : cases) {
    files().write("VQLogConfig.txt", entries);
    userDefault().set("log_output", output);
    userDefault().set("log_write_file", toFile);
    app.reset();
    startApp();
    // Drops whatever was logged during the start, so that only the two calls below are compared.
    files().removeFolder("log");
    testing::internal::CaptureStderr();
    logInfo("hello");
    VQLog::printNetMsg("REQ", 5, {{"id", 1}});
    const std::string consoleText = testing::internal::GetCapturedStderr();
    const auto logs = files().list("log");
    EXPECT_EQ(logs.empty() ? "" : files().read(logs[0]).value(), written) << entries;
    EXPECT_EQ(std::ranges::count(consoleText, '\n'), console) << entries << consoleText;
  }
}

}  // namespace
