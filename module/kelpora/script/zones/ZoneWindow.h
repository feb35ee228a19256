// The window of a special zone: its tabs, and the page of the chosen one. A page is a file that no
// other file needs to know. docs/zones.md explains how to write one.
//   struct Horns : ZonePage {
//     Horns() : ZonePage("kelpora/res/zones/Horns.csb", "color_extract_info") {}
//     void show() override { … }
//   };
//   const bool isPageAdded = addZonePage<Horns>("ColorExchange", {2, "号角提取", canJoin});
#pragma once

#include "module/hall2/script/data/ZoneData.h"
#include "module/kelpora/script/data/Prices.h"
#include "module/kelpora/script/zones/ZoneReplies.h"
#include "module/kelpora/script/zones/ZoneView.h"
#include "module/public/script/component/Redraw.h"

class ZonePage : public ViewBase {
 public:
  // The request is sent when the page opens and after a reconnection. A handler must store its
  // reply, see ZoneReplies.h.
  explicit ZonePage(std::string layout, const char* requestName = "",
                    Value requestFields = Value::record())
      : ViewBase(std::move(layout)),
        requestName_(requestName),
        requestFields_(std::move(requestFields)) {}

 protected:
  // Draws everything from data(). Called at first, and again in the frame after data().player or
  // zones has changed. During an animation it is delayed.
  virtual void show() = 0;
  virtual void build() {}  // called once before show(), for the click handlers
  virtual bool showsBeforeReply() const { return false; }  // true: visible before the reply, too

  // The stored reply to the request. Null before the first one.
  const Value& storedReply() const { return data().zoneRecords.get(requestName_); }
  // What the player has chosen on this page. It is kept while the window is open, even if he
  // changes the tab.
  Value& rememberedChoice() const { return *rememberedChoice_; }
  // Requests the data again; refresh() only draws the page again, in the next frame.
  void reload() { loadFromServer(*this, requestName_, requestFields_); }
  void refresh() { redraw_.schedule(); }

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

  const char* requestName_;
  const Value requestFields_;
  Weak<Node> spinner_;
  ZoneView* window_ = nullptr;
  Value* rememberedChoice_ = nullptr;
  Redraw redraw_{*this, [this] {
                   if (!window_->isAnimating()) redraw();
                 }};
};

struct Zone;

struct ZoneTab {
  int order;
  const char* title;
  std::function<bool()> checkRedDot = {};  // whether the tab has a red dot
  const char* feature = "";                // the server's switch for the tab
  int guideStep = 0;                       // the guide's step for this page: see Guide.h
};
using MakeZonePage = std::function<Ref<ZonePage>()>;
// `windowKey` is the key of the popup, and the popupKey of its Zone. The first
// page of a window also registers the popup.
bool addZonePage(std::string_view windowKey, const ZoneTab& tab, MakeZonePage makePage);
template <class Page>
bool addZonePage(std::string_view windowKey, const ZoneTab& tab) {
  return addZonePage(windowKey, tab, [] { return Ref<ZonePage>(make<Page>()); });
}
bool allowBackKey(std::string_view windowKey);  // lets the back key close this window
std::vector<std::string> zoneWindowKeys();

// The arguments are {"tab": n}. By default the first page is open.
class ZoneWindow : public ZoneView {
 public:
  explicit ZoneWindow(std::string_view key);
  size_t pageCount() const { return pages_.size(); }

 private:
  void onCreate() override;
  void showBoss(const Zone& zone);
  void updateRedDots();
  void openTab(size_t tabIndex);

  const std::string key_;
  std::vector<std::pair<ZoneTab, MakeZonePage>> pages_;
  std::vector<Value> choiceByPage_;  // what the player has chosen on each page
  size_t chosenTab_ = 0;
  Redraw redraw_{*this, [this] { updateRedDots(); }};
};
