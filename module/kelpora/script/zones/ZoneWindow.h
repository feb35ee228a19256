// The window of a special zone: its tabs, and the page of the chosen one. A page is a file that no
// other file needs to know. docs/zones.md explains how to write one.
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
  // The request is sent when the page opens and after a reconnection. A handler must store its
  // reply, see ZoneReplies.h.
  explicit ZonePage(std::string layout, const char* request = "", Value record = Value::record())
      : ViewBase(std::move(layout)), request_(request), record_(std::move(record)) {}

 protected:
  // Draws everything from the stores. Called at first, and again in the frame after they have
  // changed. During an animation it is delayed.
  virtual void show() = 0;
  virtual void build() {}  // called once before show(), for the click handlers
  virtual bool showsBeforeReply() const { return false; }  // true: visible before the reply, too

  const Value& info() const { return data().zones.get(request_); }  // null before the first reply
  // What the player has chosen on this page. It is kept while the window is open, even if he
  // changes the tab.
  Value& choice() const { return *choice_; }
  void reload() { load(*this, request_, record_); }
  void refresh() { redraw_.soon(); }

  ZoneView& window() const { return *window_; }
  using Animate = ZoneView::Animate;
  using Done = ZoneView::Done;
  void trade(const ZoneView::Trade& offer, Animate animate = {}) {
    window_->trade(*this, offer, animate);
  }
  // Shows a price in yellow if the player can pay it, otherwise in red.
  void showPrice(const Parts& parts, std::string_view label, const std::string& text,
                 const Value& price) const;

 private:
  friend class ZoneWindow;
  void onCreate() final;
  void redraw();

  const char* request_;
  const Value record_;
  Weak<Node> spinner_;
  ZoneView* window_ = nullptr;
  Value* choice_ = nullptr;
  Redraw redraw_{*this, [this] {
                   if (!window_->isAnimating()) redraw();
                 }};
};

struct Zone;

struct ZoneTab {
  int order;
  const char* title;
  std::function<bool()> hasRedDot;  // whether the tab has a red dot
  const char* feature = "";         // the server's switch for the tab
  int guideStep = 0;                // the guide's step for this page: see Guide.h
};
using MakeZonePage = std::function<Ref<ZonePage>()>;
// `window` is the key of the popup, and the "window" of the zone's row in zones.json. The first
// page of a window also registers the popup.
bool addZonePage(std::string_view window, const ZoneTab& tab, MakeZonePage makePage);
template <class Page>
bool addZonePage(std::string_view window, const ZoneTab& tab) {
  return addZonePage(window, tab, [] { return Ref<ZonePage>(make<Page>()); });
}
bool closeByBackKey(std::string_view window);  // lets the back key close this window
std::vector<std::string> zoneWindows();

// The arguments are {"tab": n}. By default the first page is open.
class ZoneWindow : public ZoneView {
 public:
  explicit ZoneWindow(std::string_view key);
  size_t pageCount() const { return pages_.size(); }

 private:
  void onCreate() override;
  void showBoss(const Zone& zone);
  void refresh();
  void choose(size_t tab);

  const std::string key_;
  std::vector<std::pair<ZoneTab, MakeZonePage>> pages_;
  std::vector<Value> choices_;  // on each page
  size_t chosenTab_ = 0;
  Redraw redraw_{*this, [this] { refresh(); }};
};
