/*
 * Splits the loading at the start into 15 small steps: three objects, six picture sheets and six
 * sounds. The list is made at the first call and then kept; nothing is loaded until the caller
 * runs a step.
 */
#include "module/public/script/core/LoadingSteps.h"

#include "engine/draw/Picture.h"
#include "engine/sound/Audio.h"
#include "module/public/script/core/MainController.h"
#include "module/sdk/VQSDK.h"
#include "module/sdk/network/ConnectManager.h"

const std::vector<std::function<void()>>& loadingSteps() {
  static const auto steps = [] {
    // The main controller comes last, because its constructor attaches itself to the other two.
    std::vector<std::function<void()>> made{[] { vqsdk(); }, [] { connectManager(); },
                                            [] { mainController(); }};
    for (const char* sheet :
         {"PublicHead/PublicHeadPlist", "Personal/Heads/HeadPlist", "Personal/PersonalPlist",
          "Activity/ActivityPlist", "Items/itemsPlist", "Items/wingItem/wingPlist"})
      made.push_back(
          [name = "hall2/res/" + std::string(sheet) + ".plist"] { pictures().loadSheet(name); });
    for (const char* sound :
         {"start_game", "open_exchange", "open_sign", "open_activity", "frist_charge", "exit_game"})
      made.push_back(
          [name = "public/res/audio/" + std::string(sound) + ".mp3"] { audio().preload(name); });
    return made;
  }();
  return steps;
}
