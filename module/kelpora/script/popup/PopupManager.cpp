#include "module/kelpora/script/popup/PopupManager.h"

#include <map>
#include <ranges>

#include "module/kelpora/script/Kelpora.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/scenestack/SceneBase.h"
#include "module/sdk/scenestack/SceneStack.h"

namespace {

struct PopupRow {
  MakePopup make;
  PopupKind kind;
};

std::map<std::string, PopupRow, std::less<>>& rows() {
  static std::map<std::string, PopupRow, std::less<>> all;
  return all;
}

// The scene in front, or the one that is about to be.
Scene* scene() {
  const SceneController* top = sceneStack().getTop();
  return top ? top->getScene() : nullptr;
}

// What is open is what lies on the scene: no list that could know better.
const PopupRow* rowOf(const Node& node) {
  const auto found = rows().find(node.getName());
  return found == rows().end() ? nullptr : &found->second;
}

// What the player can close: a popup, or a window of the lobby that has a button for it.
ViewBase* newest(bool popupsOnly) {
  if (!scene()) return nullptr;
  const auto open = scene()->getChildren();
  for (const auto& node : std::views::reverse(open)) {
    auto* view = dynamic_cast<ViewBase*>(node.get());
    if (view && (rowOf(*view) || (!popupsOnly && view->canBeClosed()))) return view;
  }
  return nullptr;
}

}  // namespace

ViewBase* showPopup(std::string_view key, const Value& param) {
  constexpr int kAmongWindows = 2;  // of the lobby: whatever is opened last lies on top
  const auto row = rows().find(key);
  if (row == rows().end()) {
    newTip("活动尚未开放");
    return nullptr;
  }
  if (!scene() || findPopup(key)) return nullptr;
  ViewBase* opened = nullptr;
  guarded([&] {
    const Ref<ViewBase> popup = row->second.make();
    popup->create(kelpora(), key, param);
    popup->RefreshSize();
    opened = &scene()->addChild(popup, kAmongWindows, key);
  });
  return opened;
}

ViewBase* findPopup(std::string_view key) {
  return scene() && rows().contains(key) ? dynamic_cast<ViewBase*>(scene()->findChild(key))
                                         : nullptr;
}

bool closePopup() {
  ViewBase* view = newest(false);
  if (!view) return false;
  const PopupRow* row = rowOf(*view);
  if (!row || row->kind == PopupKind::Usual) view->removeSelf();
  return true;
}

void closeAllPopup() {
  ViewBase* popup = newest(true);
  if (popup && rowOf(*popup)->kind != PopupKind::Lasting) popup->removeSelf();
}

bool addPopup(std::string_view key, MakePopup make, PopupKind kind) {
  if (rows().emplace(key, PopupRow{std::move(make), kind}).second) return true;
  throw ProgramError("two popups are called " + std::string(key));
}

std::vector<std::string> popupKeys() {
  std::vector<std::string> keys;
  for (const auto& [key, row] : rows()) keys.push_back(key);
  return keys;
}
