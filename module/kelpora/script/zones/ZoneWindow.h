// The window of a special zone: its tabs, and the page of the chosen one. A page is a file that
// nothing else has to know; docs/zones.md has one to copy.
//   struct Horns : ZonePage {
//     Horns() : ZonePage("kelpora/res/zones/Horns.csb", "color_extract_info") {}
//     void show() override { … }
//   };
//   const bool horns = addZonePage<Horns>("ColorExchange", {2, "号角提取", canCombine});
#pragma once

#include "module/hall2/script/data/ZoneData.h"
#include "module/kelpora/script/zones/ZoneReplies.h"
#include "module/kelpora/script/zones/ZoneView.h"
#include "module/public/script/component/Redraw.h"

class ZonePage : public ViewBase {
 public:
  // The request is sent when the page opens, and after a lost line; its reply must be kept, see
  // ZoneNews.h.
  explicit ZonePage(std::string layout, const char* request = "", Value record = Value::record())
      : ViewBase(std::move(layout)), request_(request), record_(std::move(record)) {}

 protected:
  // Draws everything from the stores: at first, and again in the frame after they have changed.
  // During a show it waits.
  virtual void show() = 0;
  virtual void build() {}                          // once, before that: what the buttons do
  virtual bool hasShape() const { return false; }  // without its record, too

  const Value& info() const { return data().zones.get(request_); }  // null before the first reply
  // What the player has chosen here: it stays while the window is open, whatever tab he looks at.
  Value& choice() const { return *choice_; }
  void reload() { load(*this, request_, record_); }
  void refresh() { redraw_.soon(); }

  ZoneView& window() const { return *window_; }
  using Show = ZoneView::Show;
  using Over = ZoneView::Over;
  void trade(const ZoneView::Trade& deal, Show show = {}) { window_->trade(*this, deal, show); }
  // A price in yellow as long as the player can pay it, else in red.
  void showPrice(const Parts& parts, std::string_view label, const std::string& text,
                 const Value& price) const;

 private:
  friend class ZoneWindow;
  void onCreate() final;
  void redraw();

  const char* request_;
  const Value record_;
  Weak<Node> waiting_;
  ZoneView* window_ = nullptr;
  Value* choice_ = nullptr;
  Redraw redraw_{*this, [this] {
                   if (!window_->isShowing()) redraw();
                 }};
};

struct Zone;

struct ZoneTab {
  int order;
  const char* title;
  std::function<bool()> hasNews;  // its red dot
  const char* feature = "";       // the server's switch for it
  int guide = 0;                  // its step, due when the page opens: see Guide.h
};
using MakeZonePage = std::function<Ref<ZonePage>()>;
// The first page of a window registers the window, as a popup of that key: the "window" of its row
// in zones.json.
bool addZonePage(std::string_view window, const ZoneTab& tab, MakeZonePage make);
template <class Page>
bool addZonePage(std::string_view window, const ZoneTab& tab) {
  return addZonePage(window, tab, [] { return Ref<ZonePage>(make<Page>()); });
}
bool closeByKey(std::string_view window);  // the back key leaves the others open
std::vector<std::string> zoneWindows();

// Opened with {"tab": n}, or with nothing, at its first page.
class ZoneWindow : public ZoneView {
 public:
  explicit ZoneWindow(std::string_view key);
  size_t pages() const { return pages_.size(); }

 private:
  void onCreate() override;
  void showBoss(const Zone& zone);
  void refresh();
  void choose(size_t tab);

  const std::string key_;
  std::vector<std::pair<ZoneTab, MakeZonePage>> pages_;
  std::vector<Value> choices_;  // on each
  size_t chosen_ = 0;
  Redraw redraw_{*this, [this] { refresh(); }};
};
