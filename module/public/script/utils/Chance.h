// Chance for what is only for show. What counts, the server has drawn.
#pragma once

#include <random>

template <class T>
T anyOf(T least, T most) {
  static std::minstd_rand chance{std::random_device{}()};
  return std::uniform_int_distribution<T>(least, most)(chance);
}
