// The base class of the program's applications: the start-up, the lobby and the games. An
// application creates views by name, and shows them as scenes or on top of the current scene. While
// it exists, its folders are in the search paths for resources.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Scene.h"
#include "module/public/script/mvc/ViewBase.h"

class AppBase : public Object {
 public:
  struct Settings {
    std::string defaultSceneName;
    std::string gamename;                          // its folder below module/
    int minOverlayZOrder = 1;                      // the lowest z order of views on top of a scene
    std::vector<std::string> packages;             // folders of downloadable parts; searched last
    std::vector<std::string> folders{"res/", ""};  // the search paths below its folder
  };

  explicit AppBase(Settings settings);
  ~AppBase() override;

  void run() { replaceScene(settings_.defaultSceneName); }

  // Whether a view is registered under this name, open or not.
  bool hasView(std::string_view name) const;
  // Replaces the current scene by one with this view.
  ViewBase& replaceScene(std::string_view name, Value arguments = {}, Transition transition = {});
  // Shows a view on top of the current scene, or in a parent. If the view is already open, returns
  // it. If it is open with other arguments, a new view replaces it and takes over the listeners of
  // its `onClose` signal.
  ViewBase& addView(std::string_view name, Value arguments = {}, Node* parent = nullptr,
                    int zOrder = 0);

  // The open view with this name, or null.
  template <class T = ViewBase>
  T* getView(std::string_view name) const {
    return dynamic_cast<T*>(findView(name));
  }
  void removeView(std::string_view name);

 private:
  Ref<ViewBase> createView(std::string_view name, Value arguments);
  ViewBase* findView(std::string_view name) const;

  Settings settings_;
  std::vector<std::string> addedFolders_;
  mutable std::vector<Weak<ViewBase>> views_;  // the newest last
};
