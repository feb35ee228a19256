/*
 * Keeps a registry of popup factories by key and opens popups as named children of the topmost
 * scene. Registration happens while the program starts, through addPopup(). Since the key is also
 * the node's name, the scene's children tell which popups are open and, by their order, which is
 * the newest.
 */
#include "module/kelpora/script/utils/PopupManager.h"

#include <map>
#include <ranges>

#include "engine/scene/Director.h"
#include "module/game/GameApp.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/scenestack/SceneBase.h"
#include "module/sdk/scenestack/SceneStack.h"

namespace {

struct RegisteredPopup {
  MakePopup makePopup;
  PopupKind kind;
};

std::map<std::string, RegisteredPopup, std::less<>>& registeredPopups() {
  // Created on first use, because popups register from static initializers in other files, whose
  // order isn't fixed. std::less<> allows a search by string_view.
  static std::map<std::string, RegisteredPopup, std::less<>> popupsByKey;
  return popupsByKey;
}

// The topmost scene, even if it isn't running yet.
Scene* topScene() {
  const SceneController* topController = sceneStack().getTop();
  return topController ? topController->getScene() : nullptr;
}

// Open popups are found among the children of the scene: there is no separate list of them.
const RegisteredPopup* findRegistered(const Node& node) {
  const auto found = registeredPopups().find(node.getName());
  return found == registeredPopups().end() ? nullptr : &found->second;
}

}  // namespace

ViewBase* showPopup(std::string_view key, const Value& arguments) {
  constexpr int kWindowZOrder = 2;  // as in the lobby, so that the newest window is on top
  const auto entry = registeredPopups().find(key);
  if (entry == registeredPopups().end()) {
    newTip("活动尚未开放");
    return nullptr;
  }
  if (!topScene() || findPopup(key)) return nullptr;
  ViewBase* openedPopup = nullptr;
  runAndReportErrors([&] {
    // The popup joins the scene only after it is complete. If an error is thrown before that,
    // nothing is added and the result stays null.
    const Ref<ViewBase> popup = entry->second.makePopup();
    // Holds a plain pointer, since a Ref in the popup's own callback would keep the popup alive.
    popup->setKeyEnable([view = popup.get(), kind = entry->second.kind] {
      if (kind == PopupKind::Usual || kind == PopupKind::OnlyBackKey) view->removeSelf();
    });
    popup->create(GameApp::current(), key, arguments);
    popup->RefreshSize();
    openedPopup = &topScene()->addChild(popup, kWindowZOrder, key);
  });
  return openedPopup;
}

ViewBase* findPopup(std::string_view key) {
  return topScene() && registeredPopups().contains(key)
             ? dynamic_cast<ViewBase*>(topScene()->findChild(key))
             : nullptr;
}

void closeAllPopup() {
  if (!topScene()) return;
  // A copy, so the removal below doesn't change the list that is being walked.
  const auto nodes = topScene()->getChildren();
  for (const auto& node : std::views::reverse(nodes))
    if (const RegisteredPopup* popup = findRegistered(*node)) {
      if (popup->kind == PopupKind::Usual || popup->kind == PopupKind::NoBackKey)
        findPopup(node->getName())->removeSelf();
      // Stops at the newest popup even if its kind forbids closing it. So a popup that only its
      // buttons close also protects those beneath it.
      return;
    }
}

bool isUnderWindow(const Node& node) {
  bool isAboveNode = false;
  for (const auto& layer : director().getRunningScene()->getChildren()) {
    if (isAboveNode && layer->isVisible() && dynamic_cast<const ViewBase*>(layer.get()))
      return true;
    // Set after the test above, so the layer that contains the node doesn't count as lying over
    // it. With the children {room, window} and a node in the room, the room sets the flag and the
    // window gives true.
    if (&node == layer.get() || node.isDescendantOf(*layer)) isAboveNode = true;
  }
  return false;
}

bool addPopup(std::string_view key, MakePopup makePopup, PopupKind kind) {
  // emplace() leaves an existing entry as it is and reports false, so a duplicate key ends in the
  // error below.
  if (registeredPopups().emplace(key, RegisteredPopup{std::move(makePopup), kind}).second)
    return true;
  throw ProgramError("Two popups have the key \"" + std::string(key) + "\": rename one of them.");
}

std::vector<std::string> popupKeys() {
  std::vector<std::string> keys;
  for (const auto& [key, popup] : registeredPopups()) keys.push_back(key);
  return keys;
}
