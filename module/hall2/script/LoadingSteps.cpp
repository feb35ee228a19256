/*
 * Builds the list of loading work as small functions, which the caller runs in order. Building the
 * list loads nothing yet. Services come first, then one step for each picture sheet with its
 * layouts, then one for each sound.
 */
#include "module/hall2/script/LoadingSteps.h"

#include "engine/draw/Picture.h"
#include "engine/layout/Layout.h"
#include "engine/scene/RasterizeAhead.h"
#include "engine/sound/Audio.h"
#include "module/hall2/script/Hall.h"
#include "module/sdk/VQSDK.h"
#include "module/sdk/pb/ConnectManager.h"
#include "module/sdk/pb/KeepAlive.h"

namespace {

// A picture sheet, if the file exists, and layouts to draw once, so that their pictures are ready.
struct PreloadedArt {
  const char* sheet;
  std::vector<std::string> layouts;
};
// The sheet is named without folder and ending: the first row loads
// "hall2/res/PublicHead/PublicHeadPlist.plist".
const PreloadedArt kPreloadedArt[] = {
    {"PublicHead/PublicHeadPlist", {"main/LayerMain.csb", "main/GameItem.csb"}},
    {"Personal/Heads/HeadPlist", {"main/Sea.csb"}},
    {"Personal/PersonalPlist", {"public/TopBar.csb", "public/HeadCell.csb"}},
    {"Activity/ActivityPlist", {"public/TopBtns.csb", "public/LeftBtns.csb"}},
    {"Items/itemsPlist", {"public/BottomBar.csb", "talk/LayerBorn.csb"}},
    {"Items/wingItem/wingPlist", {"main/Ahead.csb"}}};

}  // namespace

const std::vector<std::function<void()>>& loadingSteps() {
  // Runs on the first call only. Later calls return the same list, so references to it stay valid.
  static const auto steps = [] {
    // The first steps create the services.
    std::vector<std::function<void()>> newSteps{[] { vqsdk(); }, [] { connectManager(); },
                                                [] { keepAlive(); }};
    // The steps run after this loop has ended. They may keep a reference to the row because the
    // table lives as long as the program.
    for (const PreloadedArt& art : kPreloadedArt)
      newSteps.push_back([&art] {
        hall();  // its constructor adds the search paths
        // The sheet comes before the layouts, so that its pictures are there when they are drawn.
        pictures().loadSheet("hall2/res/" + std::string(art.sheet) + ".plist");
        prepareForDisplay(*loadLayouts(art.layouts));
      });
    for (const char* sound :
         {"start_game", "open_exchange", "open_sign", "open_activity", "frist_charge", "exit_game"})
      newSteps.push_back(
          [path = "public/res/audio/" + std::string(sound) + ".mp3"] { audio().preload(path); });
    return newSteps;
  }();
  return steps;
}
