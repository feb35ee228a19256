// The base class of the pages with cannon skins or wings. The player owns each of them for ever,
// for a limited time, or not yet. The chosen one is shown in a preview, and one button equips it,
// buys it or does what else is possible.
#pragma once

#include "module/hall2/script/component/kit.h"
#include "module/kelpora/script/data/Wardrobe.h"
#include "module/kelpora/script/guns/wardrobe/GunPreview.h"
#include "module/public/script/component/Redraw.h"

class WardrobePage : public ViewBase {
 public:
  WardrobePage() : ViewBase("kelpora/res/wardrobe/Wardrobe.csb") {}

 protected:
  void onCreate() override;

  virtual std::vector<const Wearable*> allItems() const = 0;
  virtual int equippedId() const = 0;  // 0 if none
  virtual void equip(int growId) = 0;
  virtual void takeOff() {}
  virtual bool canTakeOff() const { return false; }
  virtual void tryOn(GunPreview& preview, int growId) = 0;
  virtual Ref<Node> figureOf(const Wearable& item) const = 0;
  virtual void showDetails() {}  // for pages that show more about the chosen one

  int chosenId() const { return chosenId_; }
  static int equippedSkinId();
  static bool isPropActive();  // whether a prop is active in a room: then nothing can be changed
  void refresh();

 private:
  // The shop shows one for each offer, so an item may occur several times.
  struct ShownItem {
    const Wearable* item;
    Value offer;  // the row in the shop's table, or null if the shop doesn't sell it
  };
  bool isInShop() const { return arguments()["sold"].toBool(); }
  std::vector<ShownItem> shownItems() const;
  bool isChosen(const ShownItem& shownItem) const;
  void fillCell(const Row& row, const ShownItem& shownItem);
  void showButtons(const Wearable& item, const Value& goods);

  int chosenId_ = 0;
  int missingId_ = 0;   // the chosen item if the player doesn't own it, otherwise 0
  Value chosenShopId_;  // of the chosen offer; null for the first one
  GunPreview* gunPreview_ = nullptr;
  Redraw redraw_{*this, [this] { refresh(); }};
};
