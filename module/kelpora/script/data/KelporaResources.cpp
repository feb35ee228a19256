#include "module/kelpora/script/data/KelporaResources.h"

#include "engine/core/Text.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/utils/TableRows.h"

// In the name of a folder, * stands for the name of the figure, but without "-dizuo" at its end.
KelporaResources::KelporaResources() : table_(readTable("figures")) {
  for (const auto& [folder, names] : table_["folders"].fields())
    for (const Value& figureName : names) {
      const std::string name = figureName.toText();
      paths_[name] = replaceAll(std::string(folder), "*", replaceAll(name, "-dizuo", "")) + name;
    }
  for (const auto& [name, path] : table_["elsewhere"].fields())
    paths_[std::string(name)] = path.toText();
}

std::string KelporaResources::figure(std::string_view name) const {
  const auto found = paths_.find(name);
  return found == paths_.end() ? std::string(name) : found->second;
}

std::string KelporaResources::fishFigure(std::string_view fish) const {
  const std::string name(fish);
  return "game/fish/spine/" + name + "/" + name;
}

std::string KelporaResources::sea(const Zone& zone) const {
  return textf("game/background/%d.csb", zone.background);
}

std::vector<std::string> KelporaResources::figuresOf(const Zone& zone,
                                                     const TableFish& fish) const {
  std::vector<std::string> paths;
  const auto addFish = [&](const std::string& name) {
    const FishKind* kind = fish.getRecordByName(name);
    paths.push_back(fishFigure(kind ? kind->figureName() : name));
  };
  for (const Value& name : table_["fish"]) addFish(name.toText());
  for (const std::string& name : zone.fish) addFish(name);
  for (const Value& name : table_["effects"]) paths.push_back(figure(name.toText()));
  for (const std::string& name : zone.armatures) paths.push_back(figure(name));
  return paths;
}
