// A service is a class reached by a function of its name, mainController() or data(). It is made
// when it is first asked for, and all of them end with the run of the program. Services.cpp lists
// them.
#pragma once

#include <memory>

void keepService(std::shared_ptr<void> made);  // for the run

template <class Service>
Service& service() {
  static std::weak_ptr<Service> only;
  if (const auto made = only.lock()) return *made;
  const auto made = std::make_shared<Service>();
  keepService(made);
  only = made;
  return *made;
}
