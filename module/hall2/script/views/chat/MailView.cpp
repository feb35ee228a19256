// The mailbox: mails to the player, and notices to all. A mail may contain items or a posted prize.
#include "engine/core/Clock.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/MailData.h"
#include "module/hall2/script/kit.h"

namespace {

constexpr int kReward = 1, kPrize = 2;  // types of mails; others have only text
constexpr int kTaken = 2;               // their last state
constexpr auto kLetter = "hall2/res/mail/icon_xf2.png", kGift = "hall2/res/mail/icon_xf1.png";

bool ends(const Value& mail) { return mail["endTime"].toInt() > 0; }

// Examples: 3天, 3天5小时, and on the last day 5小时. For the hours after the days, the rest of the
// time is first rounded to hundredths of a day. So 3 days, 23 hours and 55 minutes are 3天24小时.
std::string timeLeft(const Value& mail, bool withHours) {
  const int64_t left = mail["endTime"].toInt() - VQTimeUtil::getCurrentServerTime();
  if (left < 0) return "未知";
  if (left < kMillisPerDay)
    return std::to_string((left + kMillisPerHour - 1) / kMillisPerHour) + "小时";
  const int64_t hours = (left % kMillisPerDay * 100 + kMillisPerDay / 2) / kMillisPerDay * 24 / 100;
  return std::to_string(left / kMillisPerDay) + "天" +
         (withHours && hours > 0 ? std::to_string(hours) + "小时" : "");
}

void showAttached(const Row& row, const Value& item) {
  showItem(row, item, kUsual);
  if (data().csv.getItem(int(item["growId"].toInt())).isNull()) row.setText("Text_name", "未知");
}

class MailView : public ViewBase {
 public:
  MailView() : ViewBase("hall2/res/mail/Mail_View.csb") {}

 protected:
  void onCreate() override {
    click("Button_downLoad", SoundCue::Open,
          [] { host().openUrl(serverConfig().text("officialwhere")); });
    observe(data().mail.changed, [this] {
      if (hasBegun_) refresh();
    });
    const auto ask = [this] { load(*this, "mail_info", {}, [this](const Value&) { begin(); }); };
    showLoadingInstead(part("Panel_Mail"), ask);
    ask();
    if (data().mail.isdownMail()) begin();
  }

 private:
  static bool isNew(const Value& box) { return std::ranges::any_of(box, MailData::wantsAttention); }

  void begin() {  // on the tab with new mails
    if (std::exchange(hasBegun_, true)) return;
    hideLoading(part("Panel_Mail"));
    const bool isNotice = !isNew(data().mail.getMails()) && isNew(data().mail.getMailNotice());
    tabs({"Button_mailMsg", "Button_mailNotice"}, [this](size_t tab) { open(tab); }, isNotice);
  }

  void open(size_t tab) {
    data().mail.checkMails();
    isNotices_ = tab == 1;
    order_.clear();
    part<ListView>("ListView").jumpToPercent(0);
    refresh();
  }

  // The order is set only once: mails that were read stay in place, and new ones come on top.
  void arrange() {
    std::erase_if(order_, [](int64_t id) { return data().mail.getMail(id).isNull(); });
    const bool isFirst = order_.empty();
    for (const Value& mail : isNotices_ ? data().mail.getMailNotice() : data().mail.getMails())
      if (std::ranges::find(order_, mail["id"].toInt()) == order_.end())
        order_.insert(order_.begin(), mail["id"].toInt());
    if (!isFirst) return;
    std::ranges::sort(order_, {}, [](int64_t id) {
      const Value& mail = data().mail.getMail(id);
      return std::tuple(mail["state"].toInt(), -mail["type"].toInt(), -mail["createTime"].toInt());
    });
  }

  void refresh() {
    arrange();
    setShown("Panel_Mail", !order_.empty());
    setShown("Text_Explain", order_.empty() && data().mail.isdownMail());
    setRedDot(part("Button_mailMsg"), isNew(data().mail.getMails()));
    setRedDot(part("Button_mailNotice"), isNew(data().mail.getMailNotice()));
    if (order_.empty()) return;
    if (std::ranges::find(order_, chosen_) == order_.end()) return choose(order_[0]);
    Value mails = Value::list();
    for (const int64_t id : order_) mails.push(data().mail.getMail(id));
    fillList("ListView", "Panel_MailItem", mails, [this](Row row, const Value& mail) {
      row.node.setTag(int(mail["id"].toInt()));  // keeps the scroll position if new ones arrive
      row.setText("Text_Item_Subject", mail["title1"], 270);
      row.setText("Text_Date", VQTimeUtil::formatDateString(mail["createTime"].toInt() / 1000));
      row.setText("Text_Timelimite", ends(mail) ? timeLeft(mail, false) + "后过期" : "");
      row.setPicture("Image_Item_Envelope", mail["type"] == kReward ? kGift : kLetter);
      setRedDot(row.node, MailData::wantsAttention(mail), {-14, -14});
      row.setChosen(mail["id"] == chosen_);
      row.click(SoundCue::Open, [this, id = mail["id"].toInt()] { choose(id); });
    });
    showLetter(data().mail.getMail(chosen_));
  }

  void choose(int64_t id) {
    chosen_ = id;
    part<ListView>("ListView_Content").jumpToPercent(0);
    if (data().mail.getMail(id)["state"] == 0) cmd("read_mail", {{"mailId", Value::list({id})}});
    refresh();
  }

  void showLetter(const Value& mail) {
    const bool brings = mail["type"] == kReward || mail["type"] == kPrize;
    setText("Text_Subject", mail["title2"], 580);
    setText("Text_Timelimit", ends(mail) ? "有效期 " + timeLeft(mail, true) : "");
    part("ListView_Content").setContentSize({560, brings ? 176.f : 296.f});
    setText("Text_Content", mail["content"]);
    fillList("ListView_Reward", "Panel_item",
             brings ? awardItems(mail["mailReward"].toText()) : Value::list(), showAttached);
    setShown("Button_Receive_Reward", brings);
    setShown("Button_downLoad",
             !brings && mail["title1"] == "客服邀请" && mail["title2"] == "邀请返利通知");
    claimButton(part<Button>("Button_Receive_Reward"),
                mail["state"] == kTaken ? AwardState::Claimed : AwardState::Claimable,
                [this, mail] { take(mail); });
  }

  void take(const Value& mail) {
    if (mail["type"] == kPrize) return void(hall().open("showMailShip", {{"mailId", mail["id"]}}));
    const Value request{{"mailId", Value::list({mail["id"]})}};
    const Value first = awardItems(mail["mailReward"].toText())[0]["growId"];
    if (first == Grow::VIP || first == Grow::VIP_CREDITS)  // these have a separate window
      ask(*this, "get_mail", request);
    else
      claim(*this, "get_mail", request);
  }

  bool isNotices_ = false, hasBegun_ = false;
  std::vector<int64_t> order_;  // the ids as they are listed
  int64_t chosen_ = 0;
};

}  // namespace

REGISTER_VIEW(MailView);
