// Small things done to texts. Texts are UTF-8 throughout.
#pragma once

#include <cstdarg>
#include <string>
#include <string_view>
#include <vector>

// printf into a string, checked by the compiler.
std::string textf(const char* format, ...) __attribute__((format(printf, 1, 2)));
std::string textv(const char* format, va_list arguments);

// The pieces between the delimiters, empty ones included; at least one piece.
std::vector<std::string> split(std::string_view text, std::string_view delimiter);
std::string_view trim(std::string_view text);
std::string upper(std::string_view text);
std::string lower(std::string_view text);
std::string replaceAll(std::string text, std::string_view from, std::string_view to);

// A path with another ending in place of its own, if it has one: "a/b.png", ".svg".
std::string replaceExtension(std::string_view path, std::string_view ending);

// Safe as a part of a web address: everything but letters, digits and "-._~" as %XX.
std::string urlEncoded(std::string_view text);

// The number at the start of a text, or the default when it does not start with one.
double toNumber(std::string_view text, double otherwise = 0);

// Characters, not bytes. Broken UTF-8 counts as one replacement character for each stray byte.
std::u32string decodeUtf8(std::string_view text);
std::string encodeUtf8(std::u32string_view text);
size_t characterCount(std::string_view text);
