// A simulated phone with a logged-in player. Its host application supports all calls, except those
// in "unsupportedCalls". takeCalls() returns the calls as lines of text, such as: oppo_login 'oppo'
#pragma once

#include <set>

#include "engine/file/Files.h"
#include "host/ScriptedHost.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/ChannelData.h"
#include "module/hall2/script/data/Data.h"
#include "module/sdk/util/VQInterface.h"

struct Phone : ScriptedHost {
  // Defines the channel "00000" of this band (a family of stores). The ids of the program there are
  // A, Q and W.
  explicit Phone(const std::string& band = "VQ", const std::string& platform = "android")
      : ScriptedHost({.platform = platform,
                      .channel = "00000",
                      .packageVersion = "8.0",
                      .appTitle = "Tessarin"}) {
    const Value channel{{"band", band}, {"appid", "A"}, {"qqappid", "Q"}, {"wxappid", "W"}};
    files().writeJson("hall2/res/json/channels.json", {{"channels", Value{{"00000", channel}}}});
    data().channelData = ChannelData();
    data().player.setPlayer({{"playerId", 1001}, {"nick", "Ann"}, {"registerTime", 1700000000500}});
    const std::pair<int, int> itemCounts[] = {{Grow::GOLD, 5000},       {Grow::DIAMOND, 30},
                                              {Grow::CHARGE, 70},       {Grow::VIP, 2},
                                              {Grow::VIP_CREDITS, 350}, {Grow::KVOR_PLAYER_LV, 15}};
    for (const auto& [id, count] : itemCounts) data().player.setGrow(id, count);
    // The program makes these calls by itself, at any time.
    results["getNetworkType"] = results["DeviceController.getNetWorkType"] = 1;
    results["G_HuaweiConsumePurchase"] = results["G_BackToLogin"] = {};
    calls.clear();
  }

  std::optional<Value> call(const std::string& operation, const Value& arguments,
                            const Object* owner, Callback callback) override {
    const auto result = ScriptedHost::call(operation, arguments, owner, std::move(callback));
    return result || unsupportedCalls.contains(operation) ? result : Value();
  }

  // Returns the calls since the last time, one a line. Calls with a result in "results" are left
  // out.
  std::string takeCalls() {
    std::string lines;
    for (const Call& call : std::exchange(calls, {})) {
      if (results.contains(call.operation)) continue;
      lines += (lines.empty() ? "" : "\n") + call.operation;
      for (const Value& argument : call.arguments)
        lines += " " + (argument.isText() ? "'" + argument.toText() + "'" : argument.toText());
      for (const Field& field : call.arguments.fields())
        lines += " " + std::string(field.name) + "=" + field.value.toText();
    }
    return lines;
  }

  std::set<std::string> unsupportedCalls;
};
