// The accounts that are saved on a device.
#include <filesystem>

#include "engine/file/Files.h"
#include "engine/file/UserDefault.h"
#include "module/config/config.h"
#include "module/game/others/GameLoginData.h"
#include "module/hall2/script/data/LoginData.h"
#include "test/StoreFixture.h"

namespace {

using Accounts = StoreFixture;

// Joins the name_ fields in the order of the list, with a space after each. Expected texts
// therefore end with a space too.
std::string names(const Value& accounts) {
  std::string text;
  for (const Value& account : accounts) text += account["name_"].toText() + " ";
  return text;
}

TEST_F(Accounts, SurviveRestartAndAreEncrypted) {
  Value settings = files().readJson("config/config.json");
  settings.at("SERVICES").set("STORE_KEY", "");  // the deployment may have one
  files().writeJson("config/config.json", settings);
  data().login.saveLoginData("VQ", "13800138000", "secret1");
  data().login.saveLoginData("GUEST", "guest77", "secret2");
  data().login.saveLoginData("GUEST", "13800138000", "secret3");  // a known account keeps its type
  data().login.saveLoginData("GUEST", "", "nobody");
  restartApp();
  // The third save found the first one by its name: the password is new, the type is still VQ, and
  // the account has moved behind guest77. The save with an empty name left no record, not even as
  // the last one.
  EXPECT_EQ(describe(data().login.getLastRecord()),
            R"({type_: "VQ", name_: "13800138000", pwd_: "secret3"})");
  EXPECT_EQ(names(data().login.getLoginData()), "guest77 13800138000 ");

  // Joins the content of all listed files, so the test doesn't depend on which file holds the
  // accounts.
  std::string everything;
  for (const std::string& path : files().list("")) everything += files().read(path).value_or("");
  const auto isKept = [&](const std::string& text) { return everything.find(text) != text.npos; };
  // Finding the saved text shows that the search reaches the place where the accounts are. Without
  // this check, the next one could pass merely because their file wasn't read.
  EXPECT_TRUE(isKept(userDefault().getString("newLoginAccount")));
  EXPECT_FALSE(isKept("secret") || isKept("guest77") || isKept("13800138000"));

  files().remove("data/device.key");  // as on another device
  restartApp();
  EXPECT_TRUE(data().login.getLoginData().empty());
  EXPECT_TRUE(data().login.getLastRecord().isNull());
}

// If an operator sets or changes the key, his players must not lose their accounts.
TEST_F(Accounts, SurviveChangedKeys) {
  files().write("data/device.key", "");  // as a power failure may leave it
  data().login.saveLoginData("GUEST", "guest0", "secret");
  EXPECT_NE(files().read("data/device.key"), "");
  // Together with guest0 there are now three kinds of records: the login list, the guest of a
  // store, and the list of GameLoginData. Each has to survive every change of the key below.
  data().login.saveGuestAccount("vivo", "a", "secret", true, "guest_123");
  GameLoginData().addRecord("VQ", "ann", "secret");
  Value settings = files().readJson("config/config.json");
  std::string expectedNames = "guest0 ";
  // Each pass restarts with a new key and must still read what was saved under the previous one.
  // It then saves another account, so the next pass also has data written under this key.
  for (const std::string key : {"of the deployment", "another", "", "a third\n"}) {
    settings.at("SERVICES").set("STORE_KEY", key);
    files().writeJson("config/config.json", settings);
    restartApp();
    EXPECT_EQ(names(data().login.getLoginData()), expectedNames) << key;
    EXPECT_TRUE(data().login.isGusetBind("vivo", "guest_123")) << key;
    EXPECT_EQ(GameLoginData().getLastRecord()["name_"], "ann") << key;
    // The length of the text gives each pass a new name: "guest0 " has 7 characters, so guest7
    // follows, then guest14, guest22 and guest30.
    data().login.saveLoginData("GUEST", "guest" + std::to_string(expectedNames.size()), "secret");
    expectedNames = names(data().login.getLoginData());
  }
}

TEST_F(Accounts, SurviveFullDisk) {
  const char* const blockedFiles[] = {"data/device.key.part", "UserDefault.json.part"};
  // Writing a file below these paths turns them into folders, so no file can be written under the
  // same names. This imitates the full disk.
  for (const std::string file : blockedFiles) files().write(file + "/in the way", "");
  data().login.saveLoginData("GUEST", "guest77", "secret");
  EXPECT_NE(takeErrors(), "");
  // Only the settings can be written again. The folder in the way of the key file stays until the
  // loop below.
  files().removeFolder(blockedFiles[1]);
  runFor(10);
  EXPECT_EQ(std::filesystem::status(files().find("UserDefault.json")).permissions(),
            std::filesystem::perms(0600))
      << "The key is stored there for now.";
  // The first start can move the key back to its own file, and the second has to manage with what
  // the first one left.
  for (int start = 1; start <= 2; ++start) {
    app.reset();
    engine.userDefault = std::make_unique<UserDefault>();  // as the next start finds it
    files().removeFolder(blockedFiles[0]);
    this->startApp();
    EXPECT_EQ(names(data().login.getLoginData()), "guest77 ");
  }
  EXPECT_EQ(userDefault().getString("device_key"), "") << "The key must be in its own file again.";
}

TEST_F(Accounts, NewestTenAreKept) {
  // The running store still lists all eleven accounts. The limit shows in a newly built LoginData,
  // which no longer finds account 1.
  for (int i = 1; i <= 11; ++i) data().login.saveLoginData("VQ", std::to_string(i), "secret");
  EXPECT_EQ(data().login.getLoginData().size(), 11u);
  EXPECT_EQ(names(LoginData().getLoginData()), "2 3 4 5 6 7 8 9 10 11 ");
}

TEST_F(Accounts, PhoneKeepsCopyForNewInstallation) {
  ScriptedHost phone{HostFacts{.platform = "android"}};
  phone.results["getAccount"] = "";
  config().externalServices.set("STORE_KEY", "");
  data().login.saveLoginData("VQ", "anna", "secret");
  EXPECT_TRUE(phone.calls.empty()) << "Without a key, a new installation could not read the copy.";
  config().externalServices.set("STORE_KEY", "of the deployment");
  const auto copies = [&phone] {
    return std::ranges::count(phone.calls, "saveAccount", &ScriptedHost::Call::operation);
  };
  // Saves an account, then lets the phone answer getAccount with the newest copy it was given, as
  // a real one would. Later calls overwrite earlier ones in the loop, so the last copy stays.
  const auto save = [&](const char* name, const char* password) {
    data().login.saveLoginData("VQ", name, password);
    for (const auto& call : phone.calls)
      if (call.operation == "saveAccount") phone.results["getAccount"] = call.arguments[0];
  };
  save("anna", "secret");
  save("bert", "secret");
  save("anna", "secret");
  EXPECT_EQ(copies(), 2);  // nothing new the third time
  save("anna", "other");
  EXPECT_EQ(copies(), 3);

  // A new installation has neither the saved list nor the device's key, so the names can only come
  // from the phone's copy.
  userDefault().remove("newLoginAccount");
  files().remove("data/device.key");
  EXPECT_EQ(names(LoginData().getLoginData()), "bert anna ");
  EXPECT_EQ(userDefault().getString("newLoginAccount"), phone.results["getAccount"].toText());

  config().externalServices.set("STORE_KEY", "a new one");
  save("anna", "other");
  EXPECT_EQ(copies(), 4) << "With a new key, a new installation could not read the old copy.";
  userDefault().remove("newLoginAccount");
  files().remove("data/device.key");
  restartApp();
  // The key was set in the running configuration but not written to its file, so it is set again
  // after the restart.
  config().externalServices.set("STORE_KEY", "a new one");
  EXPECT_EQ(names(LoginData().getLoginData()), "bert anna ");

  phone.results["getAccount"] = "what another program left there";
  // Although carl is new, the foreign text must not be overwritten, so the number of copies stays
  // at 4.
  save("carl", "secret");
  EXPECT_EQ(copies(), 4);
}

TEST_F(Accounts, GuestOfStoreIsSavedAndBoundOnce) {
  auto& login = data().login;
  login.saveGuestAccount("vivo", "a", "secret", false, "guest_123");
  // 12 is the beginning of 123, so comparing only the start of guest_123 would bind the wrong
  // guest.
  login.GuestAccountBindSave(12);  // not this player
  EXPECT_FALSE(login.isGusetBind("vivo", "guest_123"));
  login.GuestAccountBindSave(123);
  // A new LoginData sees the binding, so it was saved and not just changed in memory.
  EXPECT_TRUE(LoginData().isGusetBind("vivo", "guest_123"));
  // A store has one guest record: b replaces a, and the binding of guest_123 goes with it.
  login.saveGuestAccount("vivo", "b", "secret", false, "guest_5");
  EXPECT_FALSE(login.isGusetBind("vivo", "guest_123"));
  EXPECT_EQ(LoginData().getThirdguestRecord("vivo")["name_"].toText(), "b");
  EXPECT_TRUE(login.getThirdguestRecord("oppo").isNull());
}

}  // namespace
