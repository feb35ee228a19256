// The titles that players win in rankings. A player can wear one at a time.
#include "engine/layout/Skeleton.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/kit.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/kelpora/script/data/KelporaDef.h"
#include "module/kelpora/script/guns/Titles.h"

namespace {

// Lists each title and, at the end, a row for wearing none. A tap only sends a command, and the
// grid is drawn again when the player's title count changes.
class TitlesPage : public ViewBase {
 public:
  TitlesPage() : ViewBase("kelpora/res/wardrobe/Titles.csb") {}

 protected:
  void onCreate() override {
    observe(data().player.changed, [this](int growId) {
      if (growId == Grow::KVOR_TITLE_TYPE) refresh();
    });
    refresh();
  }

 private:
  void refresh() {
    Value titleTypes = Value::list();
    for (const Title& title : kTitles) titleTypes.push(title.type);
    // This entry must come last. The rows before it then have the same index as their titles in
    // kTitles, which the lookup below relies on.
    titleTypes.push(KelporaDef::TitleType::NONE);
    const int lastChosenTitleType = int(data().player.count(Grow::KVOR_TITLE_TYPE));
    // The count keeps the last choice even after that title has expired. In that case the row for
    // none is marked as equipped.
    const int equippedTitleType =
        ShopData::hasItem(lastChosenTitleType) ? lastChosenTitleType : KelporaDef::TitleType::NONE;
    fillGrid("ListView_titles", "Panel_title", titleTypes,
             [=, this](const Row& row, const Value& typeValue) {
               const int titleType = int(typeValue.toInt());
               const bool isNone = titleType == KelporaDef::TitleType::NONE;
               if (!isNone) {
                 const Title& title = kTitles[row.index];
                 row.setText("Text_name", title.name);
                 Skeleton& figure =
                     row.part("Node_figure").addChild(make<Skeleton>(title.skeletonPath));
                 figure.setScale(0.6f);
                 figure.play(title.animation, Skeleton::Play::Loop);
               } else {
                 row.setText("Text_name", "不佩戴称号");
               }
               // The equipped case is tested first, so the row for none can also read as equipped.
               // Otherwise that row stays blank, as it can't be owned or missing.
               row.setText("Text_state", titleType == equippedTitleType           ? "已装备"
                                         : isNone || ShopData::hasItem(titleType) ? ""
                                                                                  : "未拥有");
               row.setChosen(titleType == equippedTitleType);
               // Ownership is noted when the row is drawn and checked again on the tap. If a title
               // was owned then but isn't now, it has expired meanwhile: the player is told and
               // the grid is redrawn. A title that wasn't owned doesn't react.
               row.click(SoundCue::Open, [=, this, wasOwned = ShopData::hasItem(titleType)] {
                 if (isNone || ShopData::hasItem(titleType))
                   return cmd("fish_switch_title_type", {{"titleType", titleType}});
                 if (!wasOwned) return;
                 newTip("称号已到期", 2);
                 refresh();
               });
             });
  }
};

}  // namespace

REGISTER_VIEW(TitlesPage);
