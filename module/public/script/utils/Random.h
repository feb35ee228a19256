// Chance for what is only for show. What counts, the server has drawn.
#pragma once

#include <random>
#include <type_traits>

// Whoever seeds it sees the same show again.
inline std::minstd_rand chance{std::random_device{}()};

template <class T>
T randomBetween(T least, T most) {
  using Spread = std::conditional_t<std::is_integral_v<T>, std::uniform_int_distribution<T>,
                                    std::uniform_real_distribution<T>>;
  return Spread(least, most)(chance);
}
