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
constexpr size_t kMaxFileBytes = 256 * 1024, kMaxLineBytes = 4000;

fs::path file;

// Don't allocate memory in this function: the crash may be caused by damaged memory.
void handleCrash(int signal) {
  void* frames[40];
  const int logFile = open(file.c_str(), O_WRONLY | O_APPEND | O_CREAT, 0600);
  backtrace_symbols_fd(frames, backtrace(frames, std::size(frames)), logFile);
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
  if (!error && size > kMaxFileBytes) fs::rename(file, file.string() + ".old", error);
  const std::time_t now = std::time(nullptr);
  std::ofstream(file, std::ios::app)
      << std::put_time(std::localtime(&now), "%F %T ") << line.substr(0, kMaxLineBytes) << '\n';
}

void logCrashes() {
  void* frame;
  backtrace(&frame, 1);        // the first call loads a library, which a handler can't do
  static char stack[1 << 16];  // after endless recursion the normal stack is full
  const stack_t signalStack{.ss_sp = stack, .ss_size = sizeof stack};
  sigaltstack(&signalStack, nullptr);
  struct sigaction action{};
  action.sa_handler = handleCrash;
  action.sa_flags = SA_RESETHAND | SA_ONSTACK;
  for (const int signal : {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT})
    sigaction(signal, &action, nullptr);
}
