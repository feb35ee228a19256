// The titles that players win in rankings. A player can wear one at a time.
#include "engine/anim/Skeleton.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/kit.h"
#include "module/kelpora/script/def/KelporaDef.h"
#include "module/kelpora/script/guns/Titles.h"

namespace {

// Lists the titles with a last row for wearing none, and sends the player's choice to the server.
class TitlesPage : public ViewBase {
 public:
  TitlesPage() : ViewBase("kelpora/res/wardrobe/Titles.csb") {}

 protected:
  void onCreate() override {
    observe(data().player.changed, [this](int id) {
      if (id == Grow::KVOR_TITLE_TYPE) refresh();
    });
    refresh();
  }

 private:
  void refresh() {
    Value ids = Value::list();
    for (const Title& title : kTitles) ids.push(title.type);
    // NONE goes last so that the row.index of a title is also its index in kTitles. With 5 titles,
    // rows 0 to 4 read kTitles and row 5 is the one for wearing none.
    ids.push(KelporaDef::TitleType::NONE);
    const int selected = int(data().player.grow(Grow::KVOR_TITLE_TYPE));
    // A selected title that the player no longer has counts as NONE, so the last row is then the
    // chosen one.
    const int equipped = ShopData::hasItem(selected) ? selected : KelporaDef::TitleType::NONE;
    fillGrid("ListView_titles", "Panel_title", ids, [=, this](const Row& row, const Value& id) {
      const int type = int(id.toInt());
      const bool isNone = type == KelporaDef::TitleType::NONE;
      if (!isNone) {
        const Title& title = kTitles[row.index];
        row.setText("Text_name", title.name);
        Skeleton& figure = row.part("Node_figure").addChild(make<Skeleton>(title.skeleton));
        figure.setScale(0.6f);
        figure.play(title.animation, Skeleton::Play::Loop);
      } else {
        row.setText("Text_name", "不佩戴称号");
      }
      row.setText("Text_state", type == equipped                    ? "已装备"
                                : isNone || ShopData::hasItem(type) ? ""
                                                                    : "未拥有");
      row.setChosen(type == equipped);
      // Ownership is checked again at the click, because a title can run out after its row was
      // drawn. In that case the player gets the tip and fresh rows. A title that was not owned at
      // drawing either does nothing.
      row.click(SoundCue::Open, [=, this, wasOwned = ShopData::hasItem(type)] {
        if (isNone || ShopData::hasItem(type))
          return cmd("fish_switch_title_type", {{"titleType", type}});
        if (!wasOwned) return;
        newTip("称号已到期", 2);
        refresh();
      });
    });
  }
};

}  // namespace

REGISTER_VIEW(TitlesPage);
