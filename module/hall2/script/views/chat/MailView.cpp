// The mailbox: mails to the player, and notices to all. A mail may contain items or a posted prize.
#include "engine/core/Clock.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/kit.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/MailData.h"

namespace {

// Loads the mails with mail_info and shows them in two tabs, with the list and the content of the
// chosen mail. What is on screen comes from data().mail: refresh rebuilds the list, the red dots
// and the content after a change, a tap on a mail or a change of tab. Between refreshes,
// listedMailIds_ keeps the order and chosenMailId_ the choice. Both hold ids, which are looked up
// again each time, so a mail that has been removed drops out.
constexpr int kRewardMailType = 1, kPrizeMailType = 2;  // types of mails; others have only text
constexpr int kClaimedMailState = 2;
constexpr auto kLetterPicture = "hall2/res/mail/icon_xf2.png",
               kGiftPicture = "hall2/res/mail/icon_xf1.png";

// Without a positive endTime, a mail has no time limit and none is shown.
bool expires(const Value& mail) { return mail["endTime"].toInt() > 0; }

// Examples: 3天, 3天5小时, and on the last day 5小时. Before the last day, the time is first
// rounded to hundredths of a day, so a new mail has 7天.
std::string timeLeftText(const Value& mail, bool withHours) {
  const int64_t millisLeft = mail["endTime"].toInt() - VQTimeUtil::getCurrentServerTime();
  if (millisLeft < 0) return "未知";
  // Hours are rounded up, so one minute before the end it is still 1小时.
  if (millisLeft < kMillisPerDay)
    return std::to_string((millisLeft + kMillisPerHour - 1) / kMillisPerHour) + "小时";
  // For 3 days and 5 hours, 3.208 days become 321 hundredths: 3 days, and 21 * 24 / 100 = 5 hours.
  // One minute less than 7 days becomes 700 hundredths, which gives 7天 and not 6天23小时.
  const int64_t hundredths = (millisLeft * 100 + kMillisPerDay / 2) / kMillisPerDay,
                hours = hundredths % 100 * 24 / 100;
  return std::to_string(hundredths / 100) + "天" +
         (withHours && hours > 0 ? std::to_string(hours) + "小时" : "");
}

void showAttachment(const Row& row, const Value& item) {
  showItem(row, item, kUsualAmountStyle);
  if (data().csv.getItem(int(item["growId"].toInt())).isNull()) row.setText("Text_name", "未知");
}

class MailView : public ViewBase {
 public:
  MailView() : ViewBase("hall2/res/mail/Mail_View.csb") {}

 protected:
  void onCreate() override {
    click("Button_downLoad", SoundCue::Open,
          [] { host().openUrl(serverConfig().text("officialwhere")); });
    // Until showTabs has run, changes are ignored, because refresh would set the visibility of
    // Panel_Mail while the loading display is in its place.
    observe(data().mail.changed, [this] {
      if (areTabsShown_) refresh();
    });
    const auto requestMails = [this] {
      loadFromServer(*this, "mail_info", {}, [this](const Value&) { showTabs(); });
    };
    showLoadingInPlaceOf(part("Panel_Mail"), requestMails);
    requestMails();
    // Mails that are already there are shown without waiting for the reply. When the reply calls
    // showTabs again, areTabsShown_ makes it return at once.
    if (data().mail.isdownMail()) showTabs();
  }

 private:
  static bool needsRedDot(const Value& mails) {
    return std::ranges::any_of(mails, MailData::wantsAttention);
  }

  void showTabs() {  // on the tab with new mails
    if (std::exchange(areTabsShown_, true)) return;
    hideLoading(part("Panel_Mail"));
    // Also serves as the index of the first tab: false is 0, the mails, and true is 1, the
    // notices. The mails win if both have something new.
    const bool startsWithNotices =
        !needsRedDot(data().mail.getMails()) && needsRedDot(data().mail.getMailNotice());
    setTabs(
        {"Button_mailMsg", "Button_mailNotice"}, [this](size_t tab) { openTab(tab); },
        startsWithNotices);
  }

  void openTab(size_t tab) {
    data().mail.checkMails();  // removes expired ones
    showsNotices_ = tab == 1;
    // An empty list makes updateListedMailIds sort again, so mails read since the last time move
    // to their new place.
    listedMailIds_.clear();
    part<ListView>("ListView").jumpToPercent(0);
    refresh();
  }

  // The order is set only once: mails that were read stay in place, and new ones come on top.
  void updateListedMailIds() {
    // This comes before the test for an empty list, so if all the listed mails are gone, the next
    // ones are sorted as a new list.
    std::erase_if(listedMailIds_,
                  [](int64_t mailId) { return data().mail.getMail(mailId).isNull(); });
    const bool isNewList = listedMailIds_.empty();
    for (const Value& mail : showsNotices_ ? data().mail.getMailNotice() : data().mail.getMails())
      if (std::ranges::find(listedMailIds_, mail["id"].toInt()) == listedMailIds_.end())
        listedMailIds_.insert(listedMailIds_.begin(), mail["id"].toInt());
    if (!isNewList) return;
    // State 0, unread, comes first and claimed mails come after it. Within a state, prizes (2) are
    // before rewards (1), and then the newest mail is first.
    std::ranges::sort(listedMailIds_, {}, [](int64_t mailId) {
      const Value& mail = data().mail.getMail(mailId);
      return std::tuple(mail["state"].toInt(), -mail["type"].toInt(), -mail["createTime"].toInt());
    });
  }

  void refresh() {
    updateListedMailIds();
    setShown("Panel_Mail", !listedMailIds_.empty());
    setShown("Text_Explain", listedMailIds_.empty() && data().mail.isdownMail());
    // Set before the early return below, so both tabs have correct dots even if the open one is
    // empty.
    setRedDot(part("Button_mailMsg"), needsRedDot(data().mail.getMails()));
    setRedDot(part("Button_mailNotice"), needsRedDot(data().mail.getMailNotice()));
    if (listedMailIds_.empty()) return;
    // Happens at the first opening, after a change of tab and when the chosen mail is gone.
    // chooseMail calls refresh again, which then finds the id in the list and goes on.
    if (std::ranges::find(listedMailIds_, chosenMailId_) == listedMailIds_.end())
      return chooseMail(listedMailIds_[0]);
    Value mails = Value::list();
    for (const int64_t mailId : listedMailIds_) mails.push(data().mail.getMail(mailId));
    fillList("ListView", "Panel_MailItem", mails, [this](Row row, const Value& mail) {
      row.node.setTag(int(mail["id"].toInt()));  // keeps the scroll position if new ones arrive
      row.setText("Text_Item_Subject", mail["title1"], 270);
      row.setText("Text_Date", VQTimeUtil::formatDateString(mail["createTime"].toInt() / 1000));
      row.setText("Text_Timelimite", expires(mail) ? timeLeftText(mail, false) + "后过期" : "");
      row.setPicture("Image_Item_Envelope",
                     mail["type"] == kRewardMailType ? kGiftPicture : kLetterPicture);
      setRedDot(row.node, MailData::wantsAttention(mail), {-14, -14});
      row.setChosen(mail["id"] == chosenMailId_);
      row.click(SoundCue::Open, [this, mailId = mail["id"].toInt()] { chooseMail(mailId); });
    });
    showContent(data().mail.getMail(chosenMailId_));
  }

  void chooseMail(int64_t mailId) {
    chosenMailId_ = mailId;
    part<ListView>("ListView_Content").jumpToPercent(0);
    // State 0 means unread. Mails in other states are not reported again.
    if (data().mail.getMail(mailId)["state"] == 0)
      cmd("read_mail", {{"mailId", Value::list({mailId})}});
    refresh();
  }

  void showContent(const Value& mail) {
    const bool hasAttachment = mail["type"] == kRewardMailType || mail["type"] == kPrizeMailType;
    setText("Text_Subject", mail["title2"], 580);
    setText("Text_Timelimit", expires(mail) ? "有效期 " + timeLeftText(mail, true) : "");
    part("ListView_Content").setContentSize({560, hasAttachment ? 176.f : 296.f});
    setText("Text_Content", mail["content"]);
    // Without an attachment, the list is filled with nothing, which removes the items of the mail
    // shown before.
    fillList("ListView_Reward", "Panel_item",
             hasAttachment ? parseAwardItems(mail["mailReward"].toText()) : Value::list(),
             showAttachment);
    setShown("Button_Receive_Reward", hasAttachment);
    setShown("Button_downLoad",
             !hasAttachment && mail["title1"] == "客服邀请" && mail["title2"] == "邀请返利通知");
    setClaimButton(part<Button>("Button_Receive_Reward"),
                   mail["state"] == kClaimedMailState ? AwardState::Claimed : AwardState::Claimable,
                   [this, mail] { claimReward(mail); });
  }

  void claimReward(const Value& mail) {
    // A prize isn't claimed here: the window that opens gets the mail's id.
    if (mail["type"] == kPrizeMailType)
      return void(hall().open("showMailShip", {{"mailId", mail["id"]}}));
    const Value requestRecord{{"mailId", Value::list({mail["id"]})}};
    // The first item alone decides which way the mail is claimed. Both ways send the same request.
    const Value firstItemId = parseAwardItems(mail["mailReward"].toText())[0]["growId"];
    if (firstItemId == Grow::VIP ||
        firstItemId == Grow::VIP_CREDITS)  // these have a separate window
      askServer(*this, "get_mail", requestRecord);
    else
      claim(*this, "get_mail", requestRecord);
  }

  bool showsNotices_ = false, areTabsShown_ = false;
  std::vector<int64_t> listedMailIds_;  // in the order of the list
  int64_t chosenMailId_ = 0;
};

}  // namespace

REGISTER_VIEW(MailView);
