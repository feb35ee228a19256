/*
 * Passes each request to the manager that has its name, and throws if there is none. owners_ holds
 * plain pointers, which stay valid because managers_ keeps the managers.
 */
#include "module/sdk/pb/Cmd.h"

#include "engine/core/Errors.h"

void Cmd::add(Ref<BaseMsg> manager) {
  for (const auto& [request, id] : manager->requests()) owners_[request] = manager.get();
  managers_.push_back(std::move(manager));
}

void Cmd::send(std::string_view request, Value record, const Object* owner, BaseMsg::Reply reply) {
  const auto found = owners_.find(request);
  if (found == owners_.end()) throw ProgramError("no such request: " + std::string(request));
  found->second->send(request, std::move(record), owner, std::move(reply));
}
