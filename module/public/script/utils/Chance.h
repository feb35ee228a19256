// Chance for what is only for show. What counts, the server has drawn.
#pragma once

#include <random>
#include <type_traits>

template <class T>
T anyOf(T least, T most) {
  static std::minstd_rand chance{std::random_device{}()};
  using Spread = std::conditional_t<std::is_integral_v<T>, std::uniform_int_distribution<T>,
                                    std::uniform_real_distribution<T>>;
  return Spread(least, most)(chance);
}
