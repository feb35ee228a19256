// A page of things to wear, each owned for ever, for a time or not yet. The chosen one is tried on,
// and one button does what can be done with it.
#pragma once

#include "module/hall2/script/kit.h"
#include "module/kelpora/script/data/Wardrobe.h"
#include "module/kelpora/script/views/wardrobe/GunPreview.h"
#include "module/public/script/component/Redraw.h"

class WardrobePage : public ViewBase {
 public:
  WardrobePage() : ViewBase("kelpora/res/wardrobe/Wardrobe.csb") {}

 protected:
  void onCreate() override;

  virtual std::vector<const Wearable*> things() const = 0;
  virtual int worn() const = 0;  // 0: none
  virtual void wear(int growId) = 0;
  virtual void takeOff() {}
  virtual bool canTakeOff() const { return false; }
  virtual void tryOn(GunPreview& gun, int growId) = 0;
  virtual Ref<Node> figureOf(const Wearable& thing) const = 0;
  virtual void more() {}  // what else the page shows of the chosen one

  int chosen() const { return chosen_; }
  static int wornSkin();
  static bool runsProp();  // in a room; what is worn stays on until then
  void refresh();

 private:
  std::vector<const Wearable*> shown() const;
  void fill(const Row& row, const Wearable& thing);
  void showButtons(const Wearable& thing);

  int chosen_ = 0;
  GunPreview* gun_ = nullptr;
  Redraw redraw_{*this, [this] { refresh(); }};
};
