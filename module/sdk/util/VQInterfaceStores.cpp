// Login and reports for the stores in sdk/res/stores.json. Only for Android.
#include <algorithm>

#include "engine/core/Scheduler.h"
#include "engine/core/Text.h"
#include "module/config/config.h"
#include "module/sdk/network/ServerConfigManager.h"
#include "module/sdk/util/HostCall.h"
#include "module/sdk/util/VQInterface.h"

namespace {

// Checks a condition such as "first+!analytics". All its terms have to be true. A term is the name
// of a fact, a band or a channel; "!" negates it.
bool isFulfilled(std::string_view condition, const Value& facts) {
  // If "first" is true and there is no "analytics", both terms of "first+!analytics" hold: the
  // second is false, but also negated. A name that matches nothing counts as false.
  return std::ranges::all_of(split(condition, "+"), [&](std::string_view term) {
    const bool isNegated = term.starts_with('!');
    if (isNegated) term.remove_prefix(1);
    const bool isTrue = facts[term].toBool() || facts["band"] == term || facts["channel"] == term;
    return isTrue != isNegated;
  });
}

// Whether the package is new enough for the store's check of the player's identity.
bool canCertify() {
  // Without a minimum version from the server, the check stays off.
  const Value& minVersion = serverConfig().bin()["versioncode"];
  return minVersion && vqInterface().call("getClientVersion").toInt() >= minVersion.toInt();
}

}  // namespace

bool VQInterface::login(const std::string& kind, const Object* owner, StoreLogin done) {
  // A row for this kind of login has priority: for the band "ab" and the kind "2" it is "ab2". If
  // there is none, the row "ab" is used.
  const Value& kindRow = stores_[roleFacts()["band"].toText() + kind];
  const Value& row = kindRow ? kindRow : store();
  // Reported before the store is called, so it is sent even if the login can't start.
  report("begin");
  return enterStore(row, row["fields"], kind, owner, std::move(done));
}

const Value& VQInterface::store() const { return stores_[roleFacts()["band"].toText()]; }

bool VQInterface::bind(const Object* owner, StoreLogin done) {
  const Value& row = store();
  // The answer to a binding may be separated differently from that to a login. If the row doesn't
  // say so, the separator of the login is used.
  const Value& separator = row[row.has("bindFields") ? "bindFields" : "fields"];
  const double delay = row["bindDelay"].toDouble();
  return enterStore(row, separator, "", owner, [=](const Value& thirdLogin, int loginType) {
    scheduler().after(owner, delay, [=] { done(thirdLogin, loginType); });
  });
}

// Shared by login() and bind(). Returns false if the store can't be called; otherwise the answer
// arrives later and is turned into the record for done().
bool VQInterface::enterStore(const Value& store, const Value& separator, const std::string& kind,
                             const Object* owner, StoreLogin done) {
  if (!store.has("login")) return false;
  const Value facts = roleFacts();
  const Value& label = store["label"];
  // The row's "appId" is the name of a fact, not the ID itself.
  const Value appId = store.has("appId") ? facts[store["appId"].toText()]
                                         : config().services["STORE_IDS"][label.toText()];
  const auto answered = [=](const Value& answer) {
    const std::string text = answer.toText();
    Value params = Value::list();
    // With the separator "|" and endsWithLoginType, "u1|key|2" gives the parameters u1 and key and
    // the login type 2. Without a separator the whole answer is one parameter, and the type is 1
    // by default.
    for (const auto& field : separator ? split(text, separator.toText()) : std::vector{text})
      params.push(field);
    int loginType = 1;
    if (store["endsWithLoginType"]) {
      loginType = int(params[params.size() - 1].toInt());
      params.eraseAt(params.size() - 1);
    }
    done({{"band", label}, {"appId", appId.toText()}, {"params", params}}, loginType);
  };
  return callStore(store["login"], {{"kind", kind}}, owner, answered).has_value();
}

void VQInterface::report(const std::string& event, const Value& details) {
  Value facts = roleFacts();
  facts.merge(details);
  // The three derived facts are set after the merge, so details with the same names can't replace
  // them.
  facts.set("first", facts["firstLogin"].toInt() == 1);
  facts.set("certify", event == "login" && canCertify());
  // Rounds up to whole yuan: 601 gives 700 / 100 = 7, while 600 gives 699 / 100 = 6.
  facts.set("wholeYuan", (facts["price"].toInt() + 99) / 100);
  for (const Value& band : {Value("any"), facts["band"]})
    for (const Value& line : stores_[band.toText()]["reports"][event]) {
      // A line is a call, or a condition, ": " and a call. The call itself mustn't contain ": ",
      // since only the last part is used.
      const auto parts = split(line.toText(), ": ");
      if (parts.size() == 1 || isFulfilled(parts[0], facts)) notifyStore(parts.back(), facts);
    }
}

bool VQInterface::exit() {
  const Value& row = store();
  // If the store has a condition for its exit, a missing answer counts as no.
  if (row.has("exitIf") && !callStore(row["exitIf"]).value_or(false).toBool()) return false;
  return row.has("exit") && callStore(row["exit"]).has_value();
}

// Some of these methods need a callback, but its result isn't used.
void VQInterface::notifyStore(const std::string& line, const Value& facts) {
  const auto ignore = [](const Value&) {};
  callStore(line, facts, this, line.ends_with(" callback") ? ignore : Host::Callback());
}

std::optional<Value> VQInterface::callStore(const Value& line, const Value& facts,
                                            const Object* owner, const Host::Callback& callback) {
  // The one place that keeps store calls to Android. Elsewhere the empty result makes login(),
  // bind() and exit() return false.
  if (host().facts.platform != "android") return {};
  return callHost(line.toText(), facts, owner, callback);
}
