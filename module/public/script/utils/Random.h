// Random numbers for visual effects. Everything that affects the game is decided by the server.
#pragma once

#include <random>
#include <type_traits>

// The generator. Tests seed it to get the same numbers each time.
inline std::minstd_rand randomGenerator{std::random_device{}()};

template <class T>
T randomBetween(T min, T max) {
  using Distribution = std::conditional_t<std::is_integral_v<T>, std::uniform_int_distribution<T>,
                                          std::uniform_real_distribution<T>>;
  return Distribution(min, max)(randomGenerator);
}
