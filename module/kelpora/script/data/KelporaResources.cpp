/*
 * Maps the names of figures, fish and backgrounds to resource paths. The constructor builds the
 * index of figures from one table, and figurePath looks names up in it. Paths of fish and
 * backgrounds follow a fixed pattern instead. figurePathsOf combines both ways to list the figures
 * of a zone.
 */
#include "module/kelpora/script/data/KelporaResources.h"

#include "engine/core/Text.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/data/TableRows.h"
#include "module/kelpora/script/data/Zones.h"

// In the name of a folder, * stands for the name of the figure, but without "-dizuo" at its end.
KelporaResources::KelporaResources() : figuresTable_(readTable("figures")) {
  for (const auto& [folder, names] : figuresTable_["folders"].fields())
    for (const Value& nameValue : names) {
      const std::string name = nameValue.toText();
      pathByFigure_[name] =
          replaceAll(std::string(folder), "*", replaceAll(name, "-dizuo", "")) + name;
    }
  // Read after the folders, so a path given here replaces one built above for the same name.
  for (const auto& [name, path] : figuresTable_["elsewhere"].fields())
    pathByFigure_[std::string(name)] = path.toText();
}

std::string KelporaResources::figurePath(std::string_view figureName) const {
  const auto found = pathByFigure_.find(figureName);
  // A name that isn't in the index is returned unchanged.
  return found == pathByFigure_.end() ? std::string(figureName) : found->second;
}

std::string KelporaResources::fishFigurePath(std::string_view fishName) const {
  const std::string name(fishName);
  return "game/fish/spine/" + name + "/" + name;
}

std::string KelporaResources::backgroundLayout(const Zone& zone) const {
  return textf("game/background/%d.csb", zone.backgroundNumber);
}

std::vector<std::string> KelporaResources::figurePathsOf(const Zone& zone,
                                                         const TableFish& fishTable) const {
  std::vector<std::string> paths;
  const auto addFishPath = [&](const std::string& name) {
    const FishKind* kind = fishTable.getRecordByName(name);
    // Fish can share a figure, so the path uses the figure's name from the fish table. A name
    // without a record is itself taken as the figure.
    paths.push_back(fishFigurePath(kind ? kind->figureName() : name));
  };
  // Figures for all zones and those of this zone alternate, first fish, then effects. Duplicates
  // aren't removed.
  for (const Value& name : figuresTable_["fish"]) addFishPath(name.toText());
  for (const std::string& name : zone.extraFishNames) addFishPath(name);
  for (const Value& name : figuresTable_["effects"]) paths.push_back(figurePath(name.toText()));
  for (const std::string& name : zone.effectFigureNames) paths.push_back(figurePath(name));
  return paths;
}
