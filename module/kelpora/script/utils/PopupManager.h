// The popups of the fishing game: windows over a room, or over the view where the player chooses a
// room. showPopup(key) opens one.
//
// To add a popup, write a view in the folder of its topic. Register it below with its key:
//   struct FishSetView : ViewBase {
//     FishSetView() : ViewBase("kelpora/res/popup/FishSet.csb") {}
//     void onCreate() override {
//       setCheckBox("CheckBox_sound", …);               // arguments() are those of showPopup()
//       click("Button_ok", [this] { removeSelf(); });
//     }
//   };
//   REGISTER_POPUP("popupsetting", FishSetView);
//
// A new popup lies over those that are already open. The back key closes the newest one, and all of
// them close with their scene.
//
// A popup can outlive the Room below it, because a reconnection replaces the Room. So never store a
// pointer to it: call Room::current() each time.
//
// Popups that nothing in the game opens yet are in script/unopened/.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "module/public/script/mvc/ViewBase.h"

// What closes a popup besides its own buttons: the back key, and closeAllPopup().
enum class PopupKind {
  Usual,                // both
  NoBackKey,            // only closeAllPopup(), for example a bonus game
  ClosedByButtonsOnly,  // neither, for example the result of a race
  OnlyBackKey,          // for example a message that the player has to read
};

// Opens a popup. Returns null if there is no popup with this key, or if it is already open. An open
// popup doesn't change.
ViewBase* showPopup(std::string_view key, const Value& arguments = {});
ViewBase* findPopup(std::string_view key);  // null if it isn't open
template <class T>
T* getPopup(std::string_view key) {
  return dynamic_cast<T*>(findPopup(key));
}

// Closes the newest popup only, in spite of the name. Called when the player comes back to the
// game: from another app, or after a lost connection.
void closeAllPopup();

// True if any window was opened over the node, also one of the lobby.
bool isUnderWindow(const Node& node);

// --- Registration ---
using MakePopup = std::function<Ref<ViewBase>()>;
bool addPopup(std::string_view key, MakePopup makePopup, PopupKind kind = PopupKind::Usual);
std::vector<std::string> popupKeys();

#define REGISTER_POPUP(key, Class, ...) \
  static const bool is##Class##Popup =  \
      addPopup(key, [] { return Ref<ViewBase>(make<Class>()); } __VA_OPT__(, ) __VA_ARGS__)
