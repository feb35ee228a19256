// Questions that the player answers once, and how he can be contacted. Afterwards the page shows
// how to contact the customer service.
#include "module/hall2/script/component/Contacts.h"
#include "module/hall2/script/data/ChannelData.h"
#include "module/hall2/script/views/activities/ActivityPage.h"
#include "module/sdk/util/VQInterface.h"

namespace {

// Leads the player through the questions step by step, asks for a contact at the end and sends
// everything in one request. step_ decides what showStep() draws. A click on a choice changes
// chosenIds_ in choose() and redraws, and submitStep() checks the input, adds it to answers_ and
// moves on. Until the final request the answers exist only in this page. Once the record says that
// the questionnaire was answered, show() displays the customer service instead.
constexpr size_t kMaxAnswerBytes = 300;  // a hundred Chinese characters
// In the order of the choices in showStep(): choice 1 is the phone number, 2 WeChat and 3 QQ.
// Change both together.
constexpr const char* kContactFields[] = {"mobile", "wechat", "qq"};

struct WJDC : ActivityPage {
  WJDC() : ActivityPage({"hall2/res/Activity/new/WJDC/WJDC.csb", "active_questionnaire_info"}) {}

  // The numbers are compared with the `type` of a question in the server's record, so their order
  // matters.
  enum QuestionType { OneChoice = 1, SomeChoices, FreeText };

  // An answered questionnaire doesn't count as empty, since the page still has the customer
  // service to show.
  bool isEmpty(const Value& info) const override {
    return !info["alreadyAward"].toBool() && ActivityPage::isEmpty(info);
  }

  void show(const Value& info) override {
    const bool isAnswered = info["alreadyAward"].toBool();
    showPeriod("Text_LimitTimer");
    setEntryRedDot(false);
    fillPanel("Panel_award", "Panel_item", firstFew(itemsOf(info), 3), showItem);
    setShown("Panel_QS", !isAnswered);
    setShown("Panel_noS", isAnswered);
    if (isAnswered) return showServiceContacts();
    click("Button_next", SoundCue::Click, [this] { submitStep(); });
    showStep();
  }

  // --- The questions, and after them the player's contact ---

  const Value& questions() const { return currentInfo()["questionInfo"]; }
  // With five questions, steps 0 to 4 are the questions and step 5 is the contact. Without
  // questions the contact comes first.
  bool asksForContact() const { return step_ >= questions().size(); }
  // Only valid while asksForContact() is false, so callers check that first.
  const Value& question() const { return questions()[step_]; }
  bool needsText() const { return asksForContact() || question()["type"] == int(FreeText); }

  void showStep() {
    constexpr const char* kContactQuestion = "为了更好地为您服务，请留下您的联系方式：";
    // A question for free text gets an empty list, which leaves no choices beside the text field.
    const Value choices = asksForContact() ? Value::list({"手机号码", "微信号", "QQ号"})
                          : needsText()    ? Value::list()
                                           : question()["answer"];
    // One point per question and one more for the contact. The values are empty, as only their
    // number matters.
    fillPanel(
        "Point_panel", "Panel_point", std::vector<Value>(questions().size() + 1),
        [this](const Row& row, const Value&) { row.setShown("Image_now", row.index == step_); }, 8);
    setText("Text_Q", std::to_string(step_ + 1) + "、" +
                          (asksForContact() ? kContactQuestion : question()["context"].toText()));
    fillGrid("ListView_answers", "Panel_answer", choices,
             [this](const Row& row, const Value& text) {
               // Choices are numbered from 1 by position. These numbers are sent to the server as
               // the answer.
               const int choiceId = int(row.index) + 1;
               row.setText("Text_info", text);
               row.setShown("Image_dg", isChosen(choiceId));
               row.click([this, choiceId] { choose(choiceId); });
             });
    setShown("TextField_1", needsText());
    setText("Button_next", asksForContact() ? "提交" : "下一题");
  }

  bool isChosen(int choiceId) const { return std::ranges::count(chosenIds_, choiceId) > 0; }

  void choose(int choiceId) {
    const bool isMultipleChoice = !asksForContact() && question()["type"] == int(SomeChoices);
    // For a single choice the old one is dropped first, so a click replaces it, and a second click
    // on the same choice leaves it chosen. With several choices a second click removes it.
    if (!isMultipleChoice) chosenIds_.clear();
    if (isChosen(choiceId)) {
      std::erase(chosenIds_, choiceId);
    } else {
      // With a choiceNum of 2, a third choice is refused with a hint until one of the others is
      // removed.
      const int64_t maxChoices = isMultipleChoice ? question()["choiceNum"].toInt() : 1;
      if (int64_t(chosenIds_.size()) >= maxChoices)
        return newTip("最多选择" + std::to_string(maxChoices) + "项答案");
      chosenIds_.push_back(choiceId);
    }
    showStep();
  }

  void submitStep() {
    auto& field = part<TextField>("TextField_1");
    const std::string text = field.getText();
    // The contact step needs both a kind of contact and a text. The check below covers only the
    // text.
    if (asksForContact() && chosenIds_.empty()) return newTip("请选择联系方式");
    if (needsText() ? text.empty() : chosenIds_.empty())
      return newTip(asksForContact() ? "您还没有填写" : "您还没有做答");
    // size() counts bytes, so a text of Latin letters may have up to 300 of them.
    if (needsText() && text.size() > kMaxAnswerBytes) return newTip("字数限制100字");
    // Leaves before step_ and the input are changed, so the player can press the button again if
    // the request fails.
    if (asksForContact()) return submitAnswers(text);

    // The answer is a list in each case: choices 1 and 3 give ["1", "3"], and a free text is its
    // only entry.
    Value answer = Value::list();
    for (const int id : chosenIds_) answer.push(std::to_string(id));
    if (needsText()) answer = Value::list({text});
    answers_.push({{"id", question()["id"]}, {"answer", answer}});
    // The choices and the text belong to one step. Left in place, they would show up as the answer
    // to the next question.
    chosenIds_.clear();
    field.setText("");
    ++step_;
    showStep();
  }

  void submitAnswers(const std::string& contact) {
    Value requestRecord{{"answers", answers_}};
    // All three fields are sent, and those not chosen are empty. With choice 2 only `wechat` holds
    // the contact.
    for (int i = 0; i < 3; ++i)
      requestRecord.set(kContactFields[i], isChosen(i + 1) ? contact : "");
    // The record is marked as answered only if the reply confirms it. From then on show() leads to
    // the customer service.
    claimReward("active_questionnaire_answer", requestRecord, [](Value& info, const Value& reply) {
      if (reply["alreadyAward"].toBool()) info.set("alreadyAward", true);
    });
  }

  // --- The customer service ---

  void showServiceContacts() {
    const bool isServiceHidden = data().channelData.ishideService();
    const Value contacts = serviceContacts();
    const std::string qqGroup = contacts["group"].toText(), qqNumber = serverConfig().text("qq");
    setShown("Text_thanks", isServiceHidden);
    setShown("Panel_kf", !isServiceHidden);
    setText("Text_qq", "客服QQ:" + qqNumber);
    setText("Text_group", "客服QQ群:" + qqGroup);
    copyOnClick("Button_wxfz", qqNumber);
    copyOnClick("Button_qqfz", qqGroup);
    // Copies the link, because `contacts` is gone by the time of the click.
    click("Button_join", SoundCue::Open, [link = contacts["link"].toText()] {
      if (!host().openUrl(link)) newTip("不支持该平台");
    });
    click("Button_save", SoundCue::Open,
          [picture = contacts["saved"].toText()] { vqInterface().savePicture(picture, "wx.jpg"); });
  }

  void copyOnClick(std::string_view button, const std::string& text) {
    click(button, SoundCue::Open, [text] {
      if (!vqInterface().copyToClipboard(text)) newTip("不支持该平台");
    });
  }

  size_t step_ = 0;  // the step after the last question asks for the contact
  // The choices of the current step, numbered from 1, in the order in which they were clicked.
  std::vector<int> chosenIds_;
  // One entry of id and answer per finished question. The contact is sent separately.
  Value answers_ = Value::list();
};

}  // namespace

REGISTER_ACTIVITY(38, WJDC, "问卷调查");
