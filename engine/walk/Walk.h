// A walk plays the program from a text file, one step a line: taps, waits, expectations, pictures.
// It ends at the first step that fails, saying which and what was on screen. An error line in the
// log that the walk did not expect is a failure too. docs/walks.md describes the steps.
#pragma once

#include <functional>
#include <map>
#include <string>

class Walk {
 public:
  struct Result {
    bool passed = false;
    std::string failure;  // the step, the reason and what was visible
  };
  // Does what a line says; gets the rest of it and answers "" or why it failed.
  using Step = std::function<std::string(const std::string& rest)>;

  // Pictures are written to a folder below the writable one.
  Walk(std::string text, std::string name, std::string pictureFolder);

  void addStep(std::string word, Step step);  // replaces one of that name
  std::string play(const std::string& line);  // one step; "" or why it failed
  Result run();                               // steps the Director itself, faster than real time

  // For steps that expect something: lets the program run until the check answers "", for some
  // seconds of its own time. Answers what the check said last.
  static std::string waitFor(const std::function<std::string()>& check);

  // Frames take as long as they last, for servers that do not run on the walk's clock.
  static inline bool inRealTime = false;

 private:
  std::string picture(const std::string& file);
  std::string film(std::string words);
  std::string expectError(const std::string& text);

  std::string text_, name_, pictureFolder_;
  std::map<std::string, Step> steps_;
  int filmed_ = 0;      // pictures of all its films
  std::string errors_;  // lines of the log that no step has expected yet
};
