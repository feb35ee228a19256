// The encyclopaedia: all fish with their values, and the special fish with their abilities.
#include "module/kelpora/script/data/TableBaike.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/fish/FishBody.h"
#include "module/kelpora/script/utils/PopupManager.h"

namespace {

// For ordinary fish, elites and bosses.
constexpr Color kRankColors[] = {{125, 208, 255}, {214, 150, 255}, {255, 180, 90}};
// Indexed by rank, like the colors. The first is never used, because showEntry() hides the picture
// for rank 0.
constexpr const char* kRankBackgrounds[] = {"", "baike/elite.png", "baike/boss.png"};

// Fills what both lists have in common. The rank indexes both arrays, so it must be from 0 to 2.
void showEntry(const Row& row, const BaikeEntry& entry) {
  row.setText("Text_name", entry.name);
  row.part("Text_name").setColor(kRankColors[entry.rank]);
  row.setShown("Image_rank", entry.rank > 0);
  if (entry.rank > 0) row.setPicture("Image_rank", kRankBackgrounds[entry.rank]);
  // An entry shows either a fish or a picture. Image_fish is hidden below when there is a fish, so
  // that the two don't overlap.
  if (entry.fishKindId)
    showFish(row.part("Node_fish"), entry.fishKindId, {140, 104});
  else
    row.setPicture("Image_fish", entry.picture);
  row.setShown("Image_fish", !entry.fishKindId);
}

struct BaikeView : ViewBase {
  BaikeView() : ViewBase("kelpora/res/popup/Baike.csb") {}

  void onCreate() override {
    const TableBaike& book = tables().encyclopaedia;
    // The empty values only set the number of rows; the content comes from the book through
    // row.index.
    fillGrid("ListView_1", "Panel_fish", std::vector<Value>(book.allfish.size()),
             [&book](Row row, const Value&) {
               const BaikeEntry& entry = book.allfish[row.index];
               showEntry(row, entry);
               row.setText("Text_point", entry.baseValue);
             });
    fillGrid("ListView_2", "Panel_special", std::vector<Value>(book.specialfish.size()),
             [&book](Row row, const Value&) {
               const BaikeEntry& entry = book.specialfish[row.index];
               showEntry(row, entry);
               row.setText("Text_des", entry.des);
             });
    // Both lists are filled already, so changing the tab only switches which one is visible.
    setTabs({"Image_Radio_1", "Image_Radio_2"}, [this](size_t tab) {
      setShown("ListView_1", tab == 0);
      setShown("ListView_2", tab == 1);
    });
  }
};
REGISTER_POPUP("popupbaike", BaikeView);

}  // namespace
