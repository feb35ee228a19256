// A walk is a test script that plays the program, with one step per line: taps, waits,
// expectations, pictures. It ends at the first step that fails, and reports it with what was on the
// screen. It also fails if an error is logged that it didn't expect. docs/walks.md describes the
// steps.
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
  // Runs a step. Gets the rest of its line, and returns "" or why it failed.
  using Step = std::function<std::string(const std::string& arguments)>;

  // Pictures are written to a folder below the writable one.
  Walk(std::string script, std::string name, std::string pictureFolder);

  void addStep(std::string name, Step step);      // replaces one of that name
  std::string playStep(const std::string& line);  // one step; "" or why it failed
  Result run();  // runs frames itself, off screen faster than real time

  // For steps that expect something: runs frames until the check returns "", for at most 5 s of the
  // program's time. Returns the last result of the check.
  static std::string waitFor(const std::function<std::string()>& check);

  // Runs frames in real time, for servers that don't use the walk's clock.
  static inline bool runsInRealTime = false;

 private:
  std::string takePicture(const std::string& file);
  std::string takeFilm(std::string arguments);
  std::string expectError(const std::string& text);

  std::string script_, name_, pictureFolder_;
  std::map<std::string, Step> steps_;
  int filmPictureCount_ = 0;      // pictures of all its films
  std::string unexpectedErrors_;  // lines of the log that no step has expected yet
};
