/*
 * Creates registered views by name and shows them, and manages the search paths for the
 * application's resources. The constructor adds folders to the search paths and records them in
 * `addedFolders_`; the destructor takes the same ones out again. replaceScene() and addView() both
 * go through createView(), which remembers the view weakly in `views_`. That list doesn't keep a
 * view alive, but lets findView() and removeView() reach it by name.
 */
#include "module/public/script/mvc/AppBase.h"

#include <algorithm>
#include <filesystem>

#include "engine/file/Files.h"
#include "engine/scene/Director.h"

namespace {

// In tables of older updates, names of views may still contain a folder: "Personal.BindView".
std::string_view withoutFolder(std::string_view name) { return name.substr(name.rfind('.') + 1); }

}  // namespace

AppBase::AppBase(Settings settings) : settings_(std::move(settings)) {
  // The application's own folders come first, those of its packages last. For each folder, files
  // from updates come before those of the package.
  auto searchPaths = files().searchPaths();
  std::vector<std::string> moduleFolders;
  std::ranges::copy_if(searchPaths, std::back_inserter(moduleFolders),
                       [](const std::string& path) { return path.ends_with("module/"); });
  // The order of `folders` decides first, then that of the module folders: with the defaults, res/
  // is searched in every module folder before the application's folder itself.
  for (const auto& folder : settings_.folders)
    for (const auto& moduleFolder : moduleFolders)
      addedFolders_.push_back(moduleFolder + settings_.gamename + "/" + folder);
  searchPaths.insert(searchPaths.begin(), addedFolders_.begin(), addedFolders_.end());
  // A package may not be downloaded yet, so folders that don't exist now are left out. The rest go
  // to the end of the search paths, and into `addedFolders_` for the destructor.
  for (const auto& package : settings_.packages)
    for (const auto& moduleFolder : moduleFolders)
      if (const std::string folder = moduleFolder + package + "/res/";
          std::filesystem::exists(folder))
        searchPaths.push_back(addedFolders_.emplace_back(folder));
  files().setSearchPaths(std::move(searchPaths));
}

AppBase::~AppBase() {
  auto searchPaths = files().searchPaths();
  // Erases one entry per added folder, not all equal ones, so another application that added the
  // same folder still has its own entry.
  for (const auto& folder : addedFolders_)
    if (const auto found = std::ranges::find(searchPaths, folder); found != searchPaths.end())
      searchPaths.erase(found);
  files().setSearchPaths(std::move(searchPaths));
}

bool AppBase::hasView(std::string_view name) const {
  return ViewRegistry::find(withoutFolder(name));
}

Ref<ViewBase> AppBase::createView(std::string_view name, Value arguments) {
  const auto* maker = ViewRegistry::find(name);
  if (!maker) throw ProgramError("no view is registered as \"" + std::string(name) + "\"");
  Ref<ViewBase> view = (*maker)();
  view->create(*this, name, std::move(arguments));
  // Comes after create(), so a view whose creation throws is not remembered.
  views_.push_back(view);
  return view;
}

ViewBase& AppBase::replaceScene(std::string_view name, Value arguments, Transition transition) {
  auto scene = make<Scene>();
  scene->setName(name);
  ViewBase& view = scene->addChild(createView(name, std::move(arguments)), 0, name);
  view.RefreshSize();
  director().replaceScene(std::move(scene), transition);
  return view;
}

ViewBase& AppBase::addView(std::string_view name, Value arguments, Node* parent, int zOrder) {
  name = withoutFolder(name);
  if (!parent) parent = director().getTopScene();
  if (!parent) throw ProgramError("there is no scene in which to show " + std::string(name));
  // Holds a reference, so the old view outlives its removal from the parent below.
  const Ref<ViewBase> existingView(dynamic_cast<ViewBase*>(parent->findChild(name)));
  // Without arguments, the caller accepts the open view whatever it was created with.
  if (existingView && (arguments.isNull() || arguments == existingView->arguments_))
    return *existingView;
  const Ref<ViewBase> view = createView(name, std::move(arguments));
  if (existingView) {
    // The listeners move before the old view is removed, so its removal can't reach them through
    // the old signal.
    view->onClose = std::exchange(existingView->onClose, {});
    existingView->removeFromParent();
  }
  if (dynamic_cast<Scene*>(parent) || dynamic_cast<ViewBase*>(parent)) view->RefreshSize();
  return parent->addChild(view, std::max(zOrder, settings_.minOverlayZOrder), name);
}

// Drops the entries of deleted views, then searches from the newest to the oldest. A view without
// a parent is not open, even if somebody still holds it.
ViewBase* AppBase::findView(std::string_view name) const {
  std::erase_if(views_, [](const auto& view) { return !view; });
  const auto found = std::ranges::find_if(views_.rbegin(), views_.rend(), [&](const auto& view) {
    return view->getName() == name && view->getParent();
  });
  return found == views_.rend() ? nullptr : found->get();
}

void AppBase::removeView(std::string_view name) {
  if (ViewBase* view = findView(name)) view->removeSelf();
}
