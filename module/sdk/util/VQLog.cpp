/*
 * Decides once, in init(), whether and where messages are logged, and then writes each message
 * with its secrets masked. The decision is kept in a shared Switches object, so nothing is logged
 * by printNetMsg() before init() has run. Messages go straight to the file if there is one,
 * otherwise through the normal log. Other logs reach the same file only through the sink that
 * redirectLog() sets.
 */
#include "module/sdk/util/VQLog.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/file/Files.h"
#include "engine/file/UserDefault.h"
#include "host/Host.h"
#include "module/Service.h"
#include "module/public/script/utils/VQTimeUtil.h"

namespace {

// Fields whose names end with these words are hidden in logs. Lower case; "pw" also matches newPw.
constexpr std::string_view kSecretEndings[] = {
    "pw",      "pwd",      "password",  "code",         "token",   "thirdlogin", "identitycard",
    "idcard",  "realname", "address",   "account",      "phone",   "mobile",     "phonenumber",
    "wechat",  "imei",     "imsi",      "purchasedata", "receipt", "signature",  "qq",
    "cdkeyid", "oaid",     "androidid", "clientmarkid",
};

struct Switches {
  bool logsMessages = false;
  std::string logPath;  // "" if the log is written to the console

  // Takes the sink away again, so that log lines written later no longer go to the file.
  ~Switches() {
    if (!logPath.empty()) setLogSink({});
  }
};

// Value::has() would log an error if no message type has such a field.
bool hasField(const Value& record, std::string_view name) {
  return std::ranges::any_of(record.fields(),
                             [=](const Field& field) { return field.name == name; });
}

// Some names are harmless in most records, so they are judged by the fields next to them.
bool isSecret(std::string_view name, const Value& record) {
  if (name == "name" && hasField(record, "address")) return true;  // the addressee of a parcel
  if (name == "params" && hasField(record, "label")) return true;  // an order at a store
  // Compares only the ends, in lower case: "newPw" is hidden because of "pw", but so is
  // "errorCode" because of "code". Keep this in mind when a value is missing from a log.
  return std::ranges::any_of(
      kSecretEndings, [field = lower(name)](auto ending) { return field.ends_with(ending); });
}

bool isBinary(const std::string& text) {
  // The bytes have to be unsigned. Otherwise those of Chinese characters could be negative and
  // count as control characters.
  return std::ranges::any_of(text,
                             [](unsigned char c) { return c < ' ' && c != '\n' && c != '\t'; });
}

// Works on a copy, so the message that is sent or handled stays unchanged. A secret field is
// replaced as a whole, with everything inside it. Entries of a list have no names, so they are
// hidden only by the name of the list or of their own fields.
Value withoutSecrets(const Value& value) {
  if (value.isText() && isBinary(value.toText()))
    return textf("<%zu bytes>", value.toText().size());
  Value copy = value;
  if (value.isList())
    for (size_t i = 0; i < value.size(); ++i) copy.at(i) = withoutSecrets(value[i]);
  for (const Field& field : value.fields())
    copy.set(field.name, isSecret(field.name, value) ? Value("***") : withoutSecrets(field.value));
  return copy;
}

std::string readSwitchFile() {
  const std::string storageFolder =
      host().call("getExternalStorageDirectory").value_or("").toText();
  return files()
      .read((storageFolder.empty() ? "" : storageFolder + "/") + "VQLogConfig.txt")
      .value_or("");
}

void redirectLog(const std::string& file) {
  setLogSink([file](LogLevel level, const std::string& line) {
    // The order has to match the values of LogLevel, which are used as the index.
    static const char* const kLevelMarks[] = {"[I] ", "[W] ", "[E] "};
    files().append(file, kLevelMarks[int(level)] + line + "\n");
  });
}

}  // namespace

void VQLog::init() {
  auto& switches = service<Switches>();
  const std::string switchText = readSwitchFile();
  const auto isOn = [&](const std::string& entry) {
    // The added separator lets the first line match like the others. An entry is found only as a
    // whole line, so a last line without its comma and line break doesn't count.
    return (",\n" + switchText).find(",\n" + entry + ",\n") != switchText.npos;
  };
  const bool usesSettings = switchText.empty();
  const bool includesOtherLogs =
      usesSettings ? userDefault().getBool("log_output") : isOn("#OpenLog#");
  // In the settings, the file needs both switches. In the switch file, #SaveToFile# is enough.
  const bool writesFile = usesSettings
                              ? includesOtherLogs && userDefault().getBool("log_write_file")
                              : isOn("#SaveToFile#");
  switches.logsMessages = writesFile || isOn("#MsgOn#");
  if (!writesFile) return;
  const std::string dateText = VQTimeUtil::formatDateString(VQTimeUtil::getCurrentSecondInt());
  // The month is taken from position 5 and the day from position 8: "2031-03-05" gives
  // "vqlog_client_0305.log".
  switches.logPath = "log/vqlog_client_" + dateText.substr(5, 2) + dateText.substr(8) + ".log";
  // Each start begins with an empty file, also on the same day. This has to come before the
  // redirection, or the first lines would be lost.
  files().remove(switches.logPath);
  if (includesOtherLogs) redirectLog(switches.logPath);
}

void VQLog::printNetMsg(std::string_view direction, int msgId, const Value& record) {
  const auto& switches = service<Switches>();
  if (!switches.logsMessages) return;
  const std::string line =
      textf("[%s]: [MSGID] [%d]: ", std::string(direction).c_str(), msgId) + maskedText(record);
  if (switches.logPath.empty())
    logInfo("[tag] %s", line.c_str());
  else
    files().append(switches.logPath, "[MSG] " + line + "\n");
}

std::string maskedText(const Value& value) { return describe(withoutSecrets(value)); }
