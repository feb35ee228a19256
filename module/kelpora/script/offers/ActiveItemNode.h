// The button of a topic, an event for a limited time with its own package of resources. A tap opens
// the topic. If the package is missing or outdated, the button says so and a tap downloads it.
#pragma once

#include "module/hall2/script/data/TopicData.h"
#include "module/hall2/script/managers/GameItemManager.h"
#include "module/public/script/mvc/Parts.h"
#include "module/sdk/pb/Tips.h"

class ActiveItemNode : public Node, private Parts {
 public:
  explicit ActiveItemNode(EventTopic topic);

  void onIcon();

 private:
  void checkPackage();  // uses the version that the server offers now
  void refresh();
  void showState(const std::string& text);
  void download();

  const EventTopic topic_;
  Ref<GameItemManager> packageManager_;
};

// Shows the topic's state on the button, and opens the topic when it is tapped.
void setUpTopicButton(Node& button, EventTopic topic, std::string_view featureKey);
void openTopic(const Node& owner, EventTopic topic, Tips refusalTexts = {});  // needs its package
