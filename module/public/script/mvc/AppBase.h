// The base of the program's applications: the start-up, the lobby, a game. An application finds its
// views by name, shows them as scenes or on top of the running one, and brings its own folders to
// the search paths for as long as it lives.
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
    std::string gamename;               // its own folder
    int overlayOrder = 1;               // the least of views on top of a scene
    std::vector<std::string> packages;  // folders of what may be downloaded for it; searched last
    std::vector<std::string> folders{"res/", ""};  // where in its own one files are looked for
  };

  explicit AppBase(Settings settings);
  ~AppBase() override;

  void run() { replaceScene(settings_.defaultSceneName); }

  bool hasView(std::string_view name) const;
  // A view as a scene of its own.
  ViewBase& replaceScene(std::string_view name, Value arguments = {}, Transition transition = {});
  // A view on top of the running scene, or of a parent. One that is there already is given back;
  // with other arguments it begins anew, and who waits for its end waits on.
  ViewBase& addView(std::string_view name, Value arguments = {}, Node* parent = nullptr, int z = 0);

  // The view of that name that is shown, if any.
  template <class T = ViewBase>
  T* getView(std::string_view name) const {
    return dynamic_cast<T*>(findView(name));
  }
  void removeView(std::string_view name);

 private:
  Ref<ViewBase> createView(std::string_view name, Value arguments);
  ViewBase* findView(std::string_view name) const;

  Settings settings_;
  std::vector<std::string> ownFolders_;
  mutable std::vector<Weak<ViewBase>> views_;  // the newest last
};
