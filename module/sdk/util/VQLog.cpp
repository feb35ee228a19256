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
  std::string logFile;  // "" if the log is written to the console

  ~Switches() {
    if (!logFile.empty()) setLogSink({});
  }
};

// Value::has() would log an error if no message type has such a field.
bool has(const Value& record, std::string_view name) {
  return std::ranges::any_of(record.fields(),
                             [=](const Field& field) { return field.name == name; });
}

bool isSecret(std::string_view name, const Value& record) {
  if (name == "name" && has(record, "address")) return true;  // the addressee of a parcel
  if (name == "params" && has(record, "label")) return true;  // an order at a store
  return std::ranges::any_of(
      kSecretEndings, [field = lower(name)](auto ending) { return field.ends_with(ending); });
}

bool isBinary(const std::string& text) {
  return std::ranges::any_of(text,
                             [](unsigned char c) { return c < ' ' && c != '\n' && c != '\t'; });
}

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

std::string switchFile() {
  const std::string storage = host().call("getExternalStorageDirectory").value_or("").toText();
  return files().read((storage.empty() ? "" : storage + "/") + "VQLogConfig.txt").value_or("");
}

void writeToFile(const std::string& file) {
  setLogSink([file](LogLevel level, const std::string& line) {
    static const char* const kLevelMarks[] = {"[I] ", "[W] ", "[E] "};
    files().append(file, kLevelMarks[int(level)] + line + "\n");
  });
}

}  // namespace

void VQLog::init() {
  auto& switches = service<Switches>();
  const std::string entries = switchFile();
  const auto isOn = [&](const std::string& entry) {
    return (",\n" + entries).find(",\n" + entry + ",\n") != entries.npos;
  };
  const bool usesSettings = entries.empty();
  const bool writesLog = usesSettings ? userDefault().getBool("log_output") : isOn("#OpenLog#");
  const bool writesFile =
      usesSettings ? writesLog && userDefault().getBool("log_write_file") : isOn("#SaveToFile#");
  switches.logsMessages = writesFile || isOn("#MsgOn#");
  if (!writesFile) return;
  const std::string day = VQTimeUtil::formatDateString(VQTimeUtil::getCurrentSecondInt());
  switches.logFile = "log/vqlog_client_" + day.substr(5, 2) + day.substr(8) + ".log";
  files().remove(switches.logFile);
  if (writesLog) writeToFile(switches.logFile);
}

void VQLog::printNetMsg(std::string_view tag, int msgId, const Value& record) {
  const auto& switches = service<Switches>();
  if (!switches.logsMessages) return;
  const std::string line =
      textf("[%s]: [MSGID] [%d]: ", std::string(tag).c_str(), msgId) + masked(record);
  if (switches.logFile.empty())
    logInfo("[tag] %s", line.c_str());
  else
    files().append(switches.logFile, "[MSG] " + line + "\n");
}

std::string masked(const Value& value) { return describe(withoutSecrets(value)); }
