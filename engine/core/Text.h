// Functions for texts: formatting, splitting, replacing and conversion. All texts are UTF-8.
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

// Replaces the extension of a path, or adds one: "a/b.png" with ".svg" is "a/b.svg".
std::string replaceExtension(std::string_view path, std::string_view extension);

// Escapes a text for use in a URL: all characters except letters, digits and "-._~" become %XX.
std::string urlEncoded(std::string_view text);

// The number at the start of a text, or the fallback if it doesn't start with one.
double toNumber(std::string_view text, double fallback = 0);

// Characters, not bytes. Each invalid byte becomes one replacement character.
std::u32string decodeUtf8(std::string_view text);
std::string encodeUtf8(std::u32string_view text);
size_t characterCount(std::string_view text);
