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
  // With `first` true and `analytics` false, "first+!analytics" holds: the first term is true and
  // not negated, the second is false and negated, so both differ from their negation.
  return std::ranges::all_of(split(condition, "+"), [&](std::string_view term) {
    const bool isNegated = term.starts_with('!');
    if (isNegated) term.remove_prefix(1);
    const bool isTrue = facts[term].toBool() || facts["band"] == term || facts["channel"] == term;
    return isTrue != isNegated;
  });
}

// Whether the package is new enough for the store's check of the player's identity.
bool canVerifyIdentity() {
  // Without a versioncode in the package config the result is false, and the client isn't asked
  // for its version.
  const Value& minVersion = serverConfig().packageConfig()["versioncode"];
  return minVersion && vqInterface().call("getClientVersion").toInt() >= minVersion.toInt();
}

}  // namespace

bool VQInterface::login(const std::string& accountKind, const Object* owner,
                        StoreLoginCallback done) {
  // A kind of account can have its own row, whose key is the band followed by the kind. Otherwise
  // the band's own row is used.
  const Value& accountKindRow = stores_[playerAndChannelFacts()["band"].toText() + accountKind];
  const Value& storeRow = accountKindRow ? accountKindRow : store();
  // Sent before the login is tried, so it goes out even if this method then returns false.
  report("begin");
  return openStoreLogin(storeRow, storeRow["fields"], accountKind, owner, std::move(done));
}

const Value& VQInterface::store() const {
  return stores_[playerAndChannelFacts()["band"].toText()];
}

bool VQInterface::bind(const Object* owner, StoreLoginCallback done) {
  const Value& storeRow = store();
  const Value& loginAnswerSeparator =
      storeRow[storeRow.has("bindFields") ? "bindFields" : "fields"];
  const double delay = storeRow["bindDelay"].toDouble();
  return openStoreLogin(storeRow, loginAnswerSeparator, "", owner,
                        [=](const Value& thirdLogin, int loginType) {
                          // The inner lambda holds copies of the answer and of `done`, because it
                          // runs after this callback has returned.
                          scheduler().after(owner, delay, [=] { done(thirdLogin, loginType); });
                        });
}

bool VQInterface::openStoreLogin(const Value& store, const Value& loginAnswerSeparator,
                                 const std::string& accountKind, const Object* owner,
                                 StoreLoginCallback done) {
  // Without a login entry nothing is opened and `done` isn't called.
  if (!store.has("login")) return false;
  const Value facts = playerAndChannelFacts();
  const Value& storeName = store["label"];
  // A row's "appId" is the name of a fact, not the id itself. Rows without it get their id from
  // the config, by the store's label.
  const Value appId = store.has("appId")
                          ? facts[store["appId"].toText()]
                          : config().externalServices["STORE_IDS"][storeName.toText()];
  // Captures by value, also what are references here, since the store can answer after this method
  // has returned.
  const auto handleAnswer = [=](const Value& answer) {
    const std::string text = answer.toText();
    Value params = Value::list();
    for (const auto& param :
         loginAnswerSeparator ? split(text, loginAnswerSeparator.toText()) : std::vector{text})
      params.push(param);
    int loginType = 1;
    // The login type is then the last field and not a parameter. With the separator "|", the
    // answer "7|abc|2" gives the params "7" and "abc" and the login type 2.
    if (store["endsWithLoginType"]) {
      loginType = int(params[params.size() - 1].toInt());
      params.eraseAt(params.size() - 1);
    }
    done({{"band", storeName}, {"appId", appId.toText()}, {"params", params}}, loginType);
  };
  return callStore(store["login"], {{"kind", accountKind}}, owner, handleAnswer).has_value();
}

void VQInterface::report(const std::string& event, const Value& details) {
  Value facts = playerAndChannelFacts();
  facts.merge(details);
  // This and the next two facts are set after the merge, so `details` can't replace them.
  facts.set("first", facts["firstLogin"].toInt() == 1);
  facts.set("certify", event == "login" && canVerifyIdentity());
  // Rounds up to the next whole unit: a price of 600 gives 6, 601 gives 7.
  facts.set("wholeYuan", (facts["price"].toInt() + 99) / 100);
  for (const Value& band : {Value("any"), facts["band"]})
    for (const Value& reportText : stores_[band.toText()]["reports"][event]) {
      // A report is "condition: call" or just a call, which is then made without a check. The call
      // itself must not contain ": ", as only the last piece is used.
      const auto conditionAndCall = split(reportText.toText(), ": ");
      if (conditionAndCall.size() == 1 || isFulfilled(conditionAndCall[0], facts))
        notifyStore(conditionAndCall.back(), facts);
    }
}

bool VQInterface::exitThroughStore() {
  const Value& storeRow = store();
  // If the store has an "exitIf" call, its answer decides whether "exit" is tried. No answer
  // counts as false.
  if (storeRow.has("exitIf") && !callStore(storeRow["exitIf"]).value_or(false).toBool())
    return false;
  return storeRow.has("exit") && callStore(storeRow["exit"]).has_value();
}

// Some of these methods need a callback, but its result isn't used.
void VQInterface::notifyStore(const std::string& callDescription, const Value& facts) {
  const auto ignore = [](const Value&) {};
  callStore(callDescription, facts, this,
            callDescription.ends_with(" callback") ? ignore : Host::Callback());
}

std::optional<Value> VQInterface::callStore(const Value& callDescription, const Value& facts,
                                            const Object* owner, const Host::Callback& callback) {
  // The empty result makes login, bind and exit return false on other platforms, while reports do
  // nothing there.
  if (host().facts.platform != "android") return {};
  return callHost(callDescription.toText(), facts, owner, callback);
}
