// A service is a class with one instance, which a function of the same name returns: data(),
// mainController(). It is created on first use, and deleted when the program ends or restarts.
// Services.cpp lists all services.
#pragma once

#include <memory>

void keepService(std::shared_ptr<void> instance);  // until the program ends or restarts

template <class Service>
Service& service() {
  static std::weak_ptr<Service> instance;
  if (const auto existingInstance = instance.lock()) return *existingInstance;
  const auto newInstance = std::make_shared<Service>();
  keepService(newInstance);
  instance = newInstance;
  return *newInstance;
}
