// The fishing game's popups: windows over a room or over the choice of one, each opened by its key.
// A popup is a view like any other, says beside its own code what opens it, and has the manners of
// all popups for nothing:
//   struct FishSetView : ViewBase {
//     FishSetView() : ViewBase("kelpora/res/popup/FishSet.csb") {}
//     void onCreate() override {
//       toggle("CheckBox_sound", …);               // what the opener gave is in arguments()
//       click("Button_ok", [this] { removeSelf(); });
//     }
//   };
//   REGISTER_POPUP("popupsetting", FishSetView);
//
// It lies over whatever was opened before it, the back key closes the newest, and it goes with its
// scene. A popup may outlive the room beneath it, which is made anew after a lost line: ask for
// Room::current() when it is needed, and keep none.
//
// Windows and shows that nothing in the game opens yet lie together in script/unopened/.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "module/public/script/mvc/ViewBase.h"

enum class PopupKind {
  Usual,
  Kept,     // not by the back key, which closes nothing beneath it either: a play, its result
  Lasting,  // nor when the player comes back to the room: the result of a race
  Waiting,  // by that key, but not by coming back: he has yet to read it, or something follows it
};

// Null when nothing opened: it is open already, and stays as it is, or there is no such popup.
ViewBase* showPopup(std::string_view key, const Value& param = {});
ViewBase* findPopup(std::string_view key);  // while it is open
template <class T>
T* getPopup(std::string_view key) {
  return dynamic_cast<T*>(findPopup(key));
}

void closeAllPopup();  // the newest, in fact: the player comes back to the room and sees it again

// --- Registration ---
using MakePopup = std::function<Ref<ViewBase>()>;
bool addPopup(std::string_view key, MakePopup make, PopupKind kind = PopupKind::Usual);
std::vector<std::string> popupKeys();

#define REGISTER_POPUP(key, Class, ...) \
  static const bool is##Class##Popup =  \
      addPopup(key, [] { return Ref<ViewBase>(make<Class>()); } __VA_OPT__(, ) __VA_ARGS__)
