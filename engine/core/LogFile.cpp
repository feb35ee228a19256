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

fs::path logPath;

// Don't allocate memory in this function: the crash may be caused by damaged memory.
void handleCrash(int signal) {
  void* callStack[40];
  const int logFile = open(logPath.c_str(), O_WRONLY | O_APPEND | O_CREAT, 0600);
  backtrace_symbols_fd(callStack, backtrace(callStack, std::size(callStack)), logFile);
  raise(signal);  // now without this handler: the system may save a core dump
}
}  // namespace

void setLogFile(const std::string& path) {
  std::error_code ignoredError;
  logPath = path;
  fs::create_directories(logPath.parent_path(), ignoredError);
}

void appendToLogFile(const std::string& line) {
  if (logPath.empty()) return;
  std::error_code error;
  const auto size = fs::file_size(logPath, error);
  if (!error && size > kMaxFileBytes) fs::rename(logPath, logPath.string() + ".old", error);
  const std::time_t now = std::time(nullptr);
  std::ofstream(logPath, std::ios::app)
      << std::put_time(std::localtime(&now), "%F %T ") << line.substr(0, kMaxLineBytes) << '\n';
}

void installCrashHandler() {
  void* unusedAddress;
  backtrace(&unusedAddress, 1);       // the first call loads a library, which a handler can't do
  static char handlerStack[1 << 16];  // after endless recursion the normal stack is full
  const stack_t signalStack{.ss_sp = handlerStack, .ss_size = sizeof handlerStack};
  sigaltstack(&signalStack, nullptr);
  struct sigaction action{};
  action.sa_handler = handleCrash;
  action.sa_flags = SA_RESETHAND | SA_ONSTACK;
  for (const int signal : {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT})
    sigaction(signal, &action, nullptr);
}
