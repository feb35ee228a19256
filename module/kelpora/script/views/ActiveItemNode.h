// What a timed topic needs beside its button: the package that it lives in, which is fetched with a
// tap, and the way into it.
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
  void renew();  // for the version that is offered now
  void refresh();
  void say(const std::string& text);
  void download();

  const Topic topic_;
  Ref<GameItemManager> manager_;
};

void bindTopic(Node& button, Topic topic, std::string_view key);
void openTopic(const Node& owner, Topic topic, Tips refusals = {});  // once its package is there
