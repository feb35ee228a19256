// A player in the lobby, against the stand-in servers.
#pragma once

#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/Data.h"
#include "test/ServerStage.h"

class HallStage : public ServerStage {
 protected:
  void SetUp() override {
    startAgreed();
    logIn();
    hall().replaceScene("HallView");
    ASSERT_TRUE(sees("kelpora")) << "a game of the lobby";
  }

  // What the program says in passing.
  bool says(const std::string& text) { return sees("Text_text", text, 30); }
};
