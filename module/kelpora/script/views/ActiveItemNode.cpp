/*
 * Keeps a topic's button in step with the topic's package of resources. A GameItemManager made for
 * the offered version tells whether the package must be downloaded or updated, and the button
 * shows that as text. A tap goes to the manager, which either opens the topic or starts the
 * download through the callbacks given to it. When the topic's data changes, the manager is
 * replaced and the text is set anew.
 */
#include "module/kelpora/script/views/ActiveItemNode.h"

#include "engine/layout/Layout.h"
#include "engine/ui/Control.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/component/FeatureButton.h"
#include "module/hall2/script/data/Data.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/pb/Ask.h"

namespace {

using Status = GameItemManager::GameStatus;

}  // namespace

ActiveItemNode::ActiveItemNode(Topic topic) : topic_(topic) {
  root_ = &addChild(loadLayout("activeItem/ActiveItem.csb"));
  data().topics.changed.connect(this, [this](Topic changed) {
    // A manager whose download is running in the hall is kept, because the progress and the result
    // are reported through its callbacks.
    if (changed == topic_ && hall().download.get() != manager_.get()) renew();
  });
  renew();
}

void ActiveItemNode::renew() {
  manager_ = make<GameItemManager>(TopicData::getVersionInfo(topic_), [this] {
    openTopic(*this, topic_, {{1, "活动尚未开放"}, {2, "活动已更新，请重新进入"}, {3, "炮倍不足"}});
  });
  refresh();
}

void ActiveItemNode::refresh() {
  const Status status = manager_->checkStatus();
  // Any other status clears the text, and say() then hides the image behind it too.
  say(status == Status::DOWNLOAD ? "点击下载" : status == Status::UPDATE ? "点击更新" : "");
}

void ActiveItemNode::say(const std::string& text) {
  setText("Text_state", text);
  setShown("Image_state", !text.empty());
}

void ActiveItemNode::onIcon() {
  manager_->onIcon([this] { download(); });
}

void ActiveItemNode::download() {
  manager_->downloadGame({[this](int percent) { say(std::to_string(percent) + "%"); },
                          [this](bool arrived) {
                            if (arrived) return say("正在安装");
                            // Replaces the last percentage by the state of the package, so that
                            // the button offers the download again.
                            refresh();
                            newTip("下载失败");
                          },
                          [this](bool installed) { installed ? refresh() : say("下载失败"); }});
}

void bindTopic(Node& button, Topic topic, std::string_view key) {
  bindFeature(button, key);
  auto& item = button.addChild(make<ActiveItemNode>(topic));
  // `item` is a child of the button that holds this handler, so the reference is meant to last as
  // long as the button does.
  onTap(button, [&item] {
    playCue(SoundCue::Open);
    item.onIcon();
  });
}

void openTopic(const Node& owner, Topic topic, Tips refusals) {
  // Indexed by the value of Topic, so the order here must match the order of that enum.
  constexpr const char* kQuestions[] = {"active_topic_info", "active_small_topic_info",
                                        "active_elf_century_info"};
  ask(
      owner, kQuestions[int(topic)], {},
      [topic](const Value& reply) { hall().showTopic(topic, reply); }, std::move(refusals));
}
