// server FOLDER PROGRAM...: starts the program, serves it what is packed in FOLDER, and ends with it.
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <cstdlib>

#include "tools/server/server.h"

int main(int count, char** arguments) {
  if (count < 3) return std::fprintf(stderr, "server FOLDER PROGRAM...\n"), 2;
  server::Server server;
  server::AddResources(server, arguments[1]);
  ::setenv("GOSEN_SERVER", server.Address().c_str(), 0);  // who names another one plays there

  const pid_t child = ::fork();
  if (!child) {
    ::prctl(PR_SET_PDEATHSIG, SIGTERM);
    ::execvp(arguments[2], arguments + 2);
    std::perror(arguments[2]);
    ::_exit(127);
  }
  std::signal(SIGINT, SIG_IGN);  // Ctrl-C reaches the program too, which ends in its own time
  server.Start();
  int status = 0;
  ::waitpid(child, &status, 0);
  std::fflush(nullptr);
  ::_exit(WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status));  // nobody waits for open connections
}
