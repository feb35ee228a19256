/*
 * Sizes each new scene to the Director's design screen and finds transitions by name in a small
 * table; an unknown name also drops the given seconds and yields None with 0.
 */
#include "engine/scene/Scene.h"

#include "engine/scene/Director.h"

Scene::Scene() { setContentSize(director().getDesignSize()); }

Transition Transition::named(std::string_view name, double seconds) {
  static constexpr std::pair<std::string_view, TransitionKind> kKinds[] = {
      {"slideinl", TransitionKind::SlideInLeft},
      {"slideinr", TransitionKind::SlideInRight},
      {"slideint", TransitionKind::SlideInTop},
      {"slideinb", TransitionKind::SlideInBottom},
      {"fade", TransitionKind::Fade},
  };
  for (auto& [kindName, kind] : kKinds)
    if (kindName == name) return {kind, seconds};
  return {};
}
