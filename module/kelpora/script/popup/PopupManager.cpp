/*
 * Keeps a table of popups by key and opens, finds and closes them on the topmost scene. Other
 * files fill the table through addPopup(); showPopup() then makes the view and adds it to the
 * scene under its key. That node name is the sole record that a popup is open, so renaming the
 * node would hide it from findPopup() and closeAllPopup().
 */
#include "module/kelpora/script/popup/PopupManager.h"

#include <map>
#include <ranges>

#include "module/kelpora/script/Kelpora.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/scenestack/SceneBase.h"
#include "module/sdk/scenestack/SceneStack.h"

namespace {

struct PopupRow {
  MakePopup makePopup;
  PopupKind kind;
};

// A static inside a function, because addPopup() is called while globals of other files are being
// initialized, in no fixed order. std::less<> allows lookups by string_view without building a
// string.
std::map<std::string, PopupRow, std::less<>>& rows() {
  static std::map<std::string, PopupRow, std::less<>> popupsByKey;
  return popupsByKey;
}

// The topmost scene, even if it isn't running yet.
Scene* scene() {
  const SceneController* top = sceneStack().getTop();
  return top ? top->getScene() : nullptr;
}

// Open popups are found among the children of the scene: there is no separate list of them.
const PopupRow* rowOf(const Node& node) {
  const auto found = rows().find(node.getName());
  return found == rows().end() ? nullptr : &found->second;
}

}  // namespace

ViewBase* showPopup(std::string_view key, const Value& param) {
  constexpr int kWindowOrder = 2;  // as in the lobby, so that the newest window is on top
  const auto row = rows().find(key);
  if (row == rows().end()) {
    newTip("活动尚未开放");
    return nullptr;
  }
  if (!scene() || findPopup(key)) return nullptr;
  ViewBase* openedPopup = nullptr;
  guarded([&] {
    const Ref<ViewBase> popup = row->second.makePopup();
    popup->setKeyEnable([view = popup.get(), kind = row->second.kind] {
      if (kind == PopupKind::Usual || kind == PopupKind::OnlyBackKey) view->removeSelf();
    });
    popup->create(kelpora(), key, param);
    popup->RefreshSize();
    // Assigned in the last step, so a popup that failed halfway isn't returned.
    openedPopup = &scene()->addChild(popup, kWindowOrder, key);
  });
  return openedPopup;
}

ViewBase* findPopup(std::string_view key) {
  return scene() && rows().contains(key) ? dynamic_cast<ViewBase*>(scene()->findChild(key))
                                         : nullptr;
}

// Walks from the last child back and stops at the first popup. If its kind may not be closed here,
// the ones beneath stay open too.
void closeAllPopup() {
  if (!scene()) return;
  const auto nodes = scene()->getChildren();
  for (const auto& node : std::views::reverse(nodes))
    if (const PopupRow* row = rowOf(*node)) {
      if (row->kind == PopupKind::Usual || row->kind == PopupKind::NoBackKey)
        findPopup(node->getName())->removeSelf();
      return;
    }
}

bool addPopup(std::string_view key, MakePopup makePopup, PopupKind kind) {
  // emplace() leaves an existing entry as it is and reports false, which leads to the error.
  if (rows().emplace(key, PopupRow{std::move(makePopup), kind}).second) return true;
  throw ProgramError("Two popups have the key \"" + std::string(key) + "\": rename one of them.");
}

std::vector<std::string> popupKeys() {
  std::vector<std::string> keys;
  for (const auto& [key, row] : rows()) keys.push_back(key);
  return keys;
}
