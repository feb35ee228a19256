#include "engine/core/LogFile.h"

#include <execinfo.h>
#include <fcntl.h>
#include <unistd.h>

#include <csignal>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <iomanip>

namespace fs = std::filesystem;

namespace {
constexpr size_t kMost = 256 * 1024, kLongest = 4000;  // bytes, of the file and of a line

fs::path file;

// Don't allocate memory in this function: the crash may be caused by damaged memory.
void crashed(int signal) {
  void* places[40];
  const int log = open(file.c_str(), O_WRONLY | O_APPEND | O_CREAT, 0600);
  backtrace_symbols_fd(places, backtrace(places, std::size(places)), log);
  raise(signal);  // now without this handler: the system may save a core dump
}
}  // namespace

void setLogFile(const std::string& path) {
  std::error_code ignored;
  file = path;
  fs::create_directories(file.parent_path(), ignored);
}

void writeLogFile(const std::string& line) {
  if (file.empty()) return;
  std::error_code error;
  const auto size = fs::file_size(file, error);
  if (!error && size > kMost) fs::rename(file, file.string() + ".old", error);
  const std::time_t now = std::time(nullptr);
  std::ofstream(file, std::ios::app)
      << std::put_time(std::localtime(&now), "%F %T ") << line.substr(0, kLongest) << '\n';
}

void logCrashes() {
  void* place;
  backtrace(&place, 1);        // the first call loads a library, which a handler can't do
  static char stack[1 << 16];  // after endless recursion the normal stack is full
  const stack_t separate{.ss_sp = stack, .ss_size = sizeof stack};
  sigaltstack(&separate, nullptr);
  struct sigaction action{};
  action.sa_handler = crashed;
  action.sa_flags = SA_RESETHAND | SA_ONSTACK;
  for (const int signal : {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT})
    sigaction(signal, &action, nullptr);
}
