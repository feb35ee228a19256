// The button of a topic, an event for a limited time with its own package of resources. A tap opens
// the topic. If the package is missing or outdated, the button says so and a tap downloads it.
#pragma once

#include "module/hall2/script/data/TopicData.h"
#include "module/hall2/script/managers/GameItemManager.h"
#include "module/public/script/mvc/Parts.h"
#include "module/sdk/pb/Tips.h"

class ActiveItemNode : public Node, private Parts {
 public:
  explicit ActiveItemNode(Topic topic);

  void onIcon();

 private:
  void checkPackage();  // uses the version that the server offers now
  void refresh();
  void showState(const std::string& text);
  void download();

  const Topic topic_;
  Ref<GameItemManager> manager_;
};

void bindTopic(Node& button, Topic topic, std::string_view key);
void openTopic(const Node& owner, Topic topic, Tips refusals = {});  // needs its package
