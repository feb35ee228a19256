// Calls to the device, on old and new phones and on a desktop.
#include <filesystem>

#include "engine/codec/Digest.h"
#include "engine/walk/Visible.h"
#include "module/config/config.h"
#include "module/sdk/network/NetworkHelper.h"
#include "module/sdk/util/Util.h"
#include "test/BridgePhone.h"
#include "test/ServerFixture.h"

namespace {

// Each test puts a simulated phone in place of the host application, calls an operation through
// vqInterface(), util() or networkHelper(), and compares both the returned value and the text of
// the calls that reached the host. The Phone object decides the platform and scripts the answers,
// so it has to exist before the operation is called. Results are cached while the app runs, which
// is why tests that change the platform or the host's version restart the app in between. Features
// that talk to a web service use a local HttpServer, which the test polls itself.
class BridgeDevice : public ServerFixture {
 protected:
  void SetUp() override {
    startApp();
    runFor(0.2);
  }
  // Forgets the results that were cached for the previous phone. The device ID of a desktop has to
  // outlive this.
  void restart() {
    app->restart();
    runFor(0.2);
  }
};

TEST_F(BridgeDevice, OldHostsAndDesktopsUseFallbacks) {
  // A row gives the host's version, the calls it may receive and the result as text.
  // checkPermission, for example, must not reach an Android host of version 2 and counts as
  // granted there, while version 3 is asked. Where a call is expected, the phone has no scripted
  // answer, so the result column shows what an empty answer becomes: "unknow" for
  // getDeviceProduct, but "" for checkPermission.
  const struct {
    const char *platform, *operation;
    Value arguments;
    int version;
    const char *calls, *result;
  } cases[] = {
      {"android", "checkPermission", {{"name", "p"}}, 2, "", "true"},
      {"android", "checkPermission", {{"name", "p"}}, 3, "checkPermission 'p'", ""},
      {"ios", "checkPermission", {{"name", "p"}}, 3, "", "true"},
      {"android", "finishMainActivity", {}, 1, "", ""},
      {"android", "finishMainActivity", {}, 2, "finishMainActivity", ""},
      {"android", "getPackageVersion", {}, 9, "", "1000"},
      {"android", "keepScreenOn", {}, 9, "", ""},
      {"android", "keepScreenOn", {{"flag", 1}}, 9, "keepScreenOn true", ""},
      {"ios", "keepScreenOn", {{"flag", false}}, 9, "DeviceController.keepScreenOn flag=false", ""},
      {"android", "registerSensor", {{"register", true}, {"sensor", 1}, {"delay", 1}}, 9, "", ""},
      {"android", "getDeviceProduct", {}, 9, "getDeviceProduct", "unknow"},
      {"ios", "getIDFA", {}, 9, "", ""},
      {"ios", "isPortrait", {}, 9, "", "true"},
      {"ios", "isInstall", {{"name", "app"}}, 9, "DeviceAttr.isSchemeURLExist url=app", ""},
      {"windows", "getDeviceModel", {}, 9, "", "unknow"},
      {"windows", "getNetworkType", {}, 9, "", "1"},
      {"windows", "getIMSI", {}, 9, "", "460000000000000"},
      {"mac", "getIMSI", {}, 9, "", ""},
      {"windows", "getSdcardAccount", {}, 9, "", ""},
  };
  for (const auto& [platform, operation, arguments, version, calls, result] : cases) {
    // Without this, an answer cached in one row, such as that of supportFunction, would still be
    // used in the next one.
    restart();
    Phone phone("VQ", platform);
    phone.results["getVersion"] = version;
    phone.results["supportFunction"] = false;
    EXPECT_EQ(vqInterface().call(operation, arguments).toText(), result) << platform << operation;
    EXPECT_EQ(phone.takeCalls(), calls) << platform;
  }
  // An unknown name is an error in the calling code, so it throws instead of returning an empty
  // value as an unsupported operation does.
  EXPECT_THROW(vqInterface().call("noSuchThing"), std::exception);
}

TEST_F(BridgeDevice, ResultsAreCached) {
  Phone phone;
  // An empty answer is not cached, because the host may know the ID later. The first answer with
  // text is final: "o" stays although the host then says "other".
  EXPECT_EQ(vqInterface().call("getOaid").toText(), "");
  phone.results["getOaid"] = "o";
  EXPECT_EQ(vqInterface().call("getOaid"), "o");
  phone.results["getOaid"] = "other";
  EXPECT_EQ(vqInterface().call("getOaid"), "o");
  phone.results["supportFunction"] = false;
  // Here even a negative answer is kept, separately for each function name: "x" stays unsupported,
  // while "y" is asked for anew.
  EXPECT_FALSE(util().supportFunction("x"));
  phone.results["supportFunction"] = true;
  EXPECT_FALSE(util().supportFunction("x"));
  EXPECT_TRUE(util().supportFunction("y"));

  Phone desktop("VQ", "windows");
  // A desktop has no IMEI, so it gets a substitute of the same length, 15 characters.
  const std::string id = vqInterface().call("getIMEI").toText();
  EXPECT_TRUE(id.size() == 15 && id.starts_with("990")) << id;
  restart();
  // The restart has emptied the cache, so an equal ID shows that it does not depend on the cache
  // alone.
  EXPECT_EQ(vqInterface().call("getIMEI"), id);
  Phone apple("VQ", "ios");
  EXPECT_EQ(vqInterface().call("getMacAddress"), vqInterface().call("getRealMacAddress"));
  // Six pairs of digits and five separators make 17 characters.
  EXPECT_EQ(vqInterface().call("getMacAddress").toText().size(), 17u);
}

TEST_F(BridgeDevice, DesktopShowsWhatIsNotSupported) {
  bool isCalled = false;
  // Shared by all features below. It must not run even once, since nothing is shared, paid or
  // logged in on a desktop.
  const auto listener = [&] { isCalled = true; };
  EXPECT_FALSE(vqInterface().copyToClipboard("text"));
  EXPECT_FALSE(vqInterface().login("", &*app, [&](auto&, int) { listener(); }));
  EXPECT_FALSE(vqInterface().bind(&*app, [&](auto&, int) { listener(); }));
  EXPECT_FALSE(vqInterface().exitThroughStore());
  EXPECT_FALSE(vqInterface().tryCall("WXLogin", {}, &*app, [&](auto&) { listener(); }));
  vqInterface().report("login");
  // The last row names a picture that doesn't exist. The player is then told about the picture,
  // not about the platform.
  const std::pair<const char*, std::function<void()>> cases[] = {
      {"暂不支持此平台", [&] { vqInterface().shareText("Wechat", "text", &*app, listener); }},
      {"暂不支持此平台", [&] { vqInterface().savePicture("upgrade/res/main/fish.svg", "wx.jpg"); }},
      {"暂不支持此平台",
       [&] {
         vqInterface().GamePay(1, {{"PayWay", Value::list({Value{{"label", "oppo"}}})}}, &*app,
                               listener);
       }},
      {"找不到要分享的图片",
       [&] { vqInterface().shareImage("Wechat", "none.jpg", &*app, listener); }}};
  for (const auto& [tip, useFeature] : cases) {
    useFeature();
    runFor(0.2);
    EXPECT_TRUE(showsText(*director().getRunningScene(), tip)) << tip;
    // Lets the tip disappear. Several rows expect the same text, and an old tip would make the
    // next row pass.
    runFor(5);
  }
  EXPECT_FALSE(isCalled);
}

TEST_F(BridgeDevice, SharingAndSavingReportOnlySuccess) {
  Phone phone;
  int shared = 0;
  const std::string picture = "upgrade/res/main/fish.svg", full = files().find(picture);
  vqInterface().shareImage("Wechat", picture, &*app, [&] { ++shared; });
  // A cancelled share doesn't count. The listener remains, so the "OK" that follows for the same
  // request still reaches it.
  phone.sendResult("shareImage", "CANCEL");
  EXPECT_EQ(shared, 0);
  phone.sendResult("shareImage", "OK");
  EXPECT_EQ(shared, 1);
  EXPECT_EQ(phone.takeCalls(), "shareImage 'Wechat' '" + full + "' true");

  const std::string album = files().writableFolder() + "album";
  phone.results["getDcimPath"] = album;
  vqInterface().savePicture(picture, "wx.jpg");
  // Pictures go into the subfolder "Camera" of the folder that the host names. As long as this is
  // missing, nothing is copied and the host isn't told of a new file.
  EXPECT_EQ(phone.takeCalls(), "") << "The folder doesn't exist yet.";
  std::filesystem::create_directories(album + "/Camera");
  vqInterface().savePicture(picture, "wx.jpg");
  const std::string saved = album + "/Camera/wx.jpg";
  // The bytes are copied unchanged, whatever the extension of the new name.
  EXPECT_EQ(files().read("album/Camera/wx.jpg"), files().read(picture));
  EXPECT_EQ(phone.takeCalls(),
            "utility.makeReadable '" + saved + "'\nupdateDcimFile2 '" + saved + "'");
}

TEST_F(BridgeDevice, SmsCodeRequestIsSigned) {
  std::string received;
  int status = 200;
  HttpServer service([&](const HttpServer::Request& request) {
    received = request.method + " " + request.path + "?" + request.query;
    // Makes the reply too long to arrive in one piece. Blanks between the members are valid JSON,
    // so the reply must still be understood.
    const std::string blanks(100'000, ' ');
    return HttpServer::Response{.status = status,
                                .body = R"({"result": true, "tip": "sent",)" + blanks + "}"};
  });
  testServers->config.set("sms_code_url", service.address() + "/code");
  startWithAgreement();
  config().externalServices.set("SMS_KEY", "secret");
  std::string tip;
  // "none" stands for a reply without a tip, while an empty text means that no reply has come yet.
  const auto storeTip = [&](const Value& reply) { tip = reply["tip"].toText("none"); };
  // Wrong numbers are refused at once, without a request, as the service isn't polled here. They
  // are empty, too short, begin with 2 or contain a letter. The last one has eleven characters,
  // too, but would add a parameter to the query.
  for (const char* wrong : {"", "1380000000", "23800000000", "1380000000a", "138&x=00000"}) {
    tip = "";
    networkHelper().getMobileCode(wrong, &*app, storeTip);
    EXPECT_EQ(tip, "none");
  }
  const auto requestCode = [&] {
    tip = "";
    // The blanks around the number must be removed before it is checked and signed.
    networkHelper().getMobileCode(" 13800000000 ", &*app, storeTip);
    waitUntil(
        [&] {
          service.poll();
          return !tip.empty();
        },
        5);
    return tip;
  };
  const std::pair<const char*, const char*> titles[] = {{"Tessarin", "SMS_1"},
                                                        {"Other", "SMS_DEFAULT"}};
  for (const auto& [title, tag] : titles) {
    ScriptedHost phone({.platform = "android", .appTitle = title});
    EXPECT_EQ(requestCode(), "sent");
    const std::string code = tag;
    // The signature is the MD5 of the key followed by the parameters in alphabetical order, so
    // codeTag precedes mobile there, although the query has them the other way round.
    EXPECT_EQ(received, "POST /code?mobile=13800000000&codeTag=" + code +
                            "&sign=" + md5("secretcodeTag=" + code + "&mobile=13800000000"));
  }
  // The body still says "sent", so only the status can tell that the request failed.
  status = 404;
  EXPECT_EQ(requestCode(), "none") << "The player must be told that no code was sent.";
}

TEST_F(BridgeDevice, OldDownloadsAndAdvertsAreDeleted) {
  namespace fs = std::filesystem;
  // The limit lies between 20 and 31 days. It applies to archives in temp, including their
  // signatures, and to pictures in data/adverts. Other files stay however old they are.
  const struct {
    const char* name;
    int days;
    bool stays;
  } cases[] = {{"temp/old.zip.sig", 31, false},    {"temp/new.zip", 20, true},
               {"temp/old.txt", 31, true},         {"data/adverts/old.png", 31, false},
               {"data/adverts/new.png", 20, true}, {"data/a.png", 31, true}};
  for (const auto& [name, days, stays] : cases) {
    files().write(name, "x");
    fs::last_write_time(files().find(name),
                        fs::file_time_type::clock::now() - std::chrono::hours(days * 24));
  }
  util().delUnuseTempZip();
  for (const auto& [name, days, stays] : cases) EXPECT_EQ(files().exists(name), stays) << name;
}

}  // namespace
