/*
 * Turns a button into the entry of a topic whose resources may have to be downloaded first.
 * setUpTopicButton hangs an ActiveItemNode on the button and sends it the taps, which the node
 * hands to its GameItemManager together with a way to start the download. checkPackage builds that
 * manager from the topic's current version, and refresh turns its status into the text on the
 * button. openTopic asks the server for the topic's data and lets the hall show the reply.
 */
#include "module/kelpora/script/offers/ActiveItemNode.h"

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

ActiveItemNode::ActiveItemNode(EventTopic topic) : topic_(topic) {
  root_ = &addChild(loadLayout("activeItem/ActiveItem.csb"));
  data().eventTopics.changed.connect(this, [this](EventTopic changedTopic) {
    // While the hall's downloader is this node's own manager, it must stay, or the progress of
    // that download would lose its target.
    if (changedTopic == topic_ && hall().downloader.get() != packageManager_.get()) checkPackage();
  });
  checkPackage();
}

void ActiveItemNode::checkPackage() {
  packageManager_ = make<GameItemManager>(TopicData::getVersionInfo(topic_), [this] {
    openTopic(*this, topic_, {{1, "活动尚未开放"}, {2, "活动已更新，请重新进入"}, {3, "炮倍不足"}});
  });
  refresh();
}

void ActiveItemNode::refresh() {
  const Status status = packageManager_->checkStatus();
  // An empty text stands for a package that is ready; showState() then hides the background of the
  // text too.
  showState(status == Status::DOWNLOAD ? "点击下载" : status == Status::UPDATE ? "点击更新" : "");
}

void ActiveItemNode::showState(const std::string& text) {
  setText("Text_state", text);
  setShown("Image_state", !text.empty());
}

void ActiveItemNode::onIcon() {
  packageManager_->onIcon([this] { download(); });
}

void ActiveItemNode::download() {
  showState("0%");
  packageManager_->downloadGame(
      {[this](int percent) { showState(std::to_string(percent) + "%"); },
       [this](bool isDownloaded) {
         if (isDownloaded) return showState("正在安装");
         // Puts the download or update prompt back in place of the last percentage, so the player
         // can try again.
         refresh();
         newTip("下载失败");
       },
       [this](bool isInstalled) { isInstalled ? refresh() : showState("下载失败"); }});
}

void setUpTopicButton(Node& button, EventTopic topic, std::string_view featureKey) {
  bindFeature(button, featureKey);
  auto& topicNode = button.addChild(make<ActiveItemNode>(topic));
  // The node is a child of the button, so the reference in the button's tap handler stays valid as
  // long as the child isn't removed.
  onTap(button, [&topicNode] {
    playCue(SoundCue::Open);
    topicNode.onIcon();
  });
}

void openTopic(const Node& owner, EventTopic topic, Tips refusalTexts) {
  // Indexed by the value of the topic, so the order must match EventTopic, and a new topic needs
  // an entry here.
  constexpr const char* kInfoRequests[] = {"active_topic_info", "active_small_topic_info",
                                           "active_elf_century_info"};
  askServer(
      owner, kInfoRequests[int(topic)], {},
      [topic](const Value& reply) { hall().showTopic(topic, reply); }, std::move(refusalTexts));
}
