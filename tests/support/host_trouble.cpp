/*
 * Stops a traced child process at a chosen system call, or lowers this process's own file size
 * limit for as long as the work runs.
 */
#ifndef _WIN32
#include "tests/support/host_trouble.h"

#include <csignal>
#include <sys/ptrace.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

bool killed_before_call(int n, const std::function<void()> &work) {
    const pid_t child = fork();
    if (!child) {
        if (ptrace(PTRACE_TRACEME, 0, nullptr, nullptr) == 0) std::raise(SIGSTOP); // no debugger can be there already
        work();
        _exit(0);
    }
    int status;
    waitpid(child, &status, 0);
    for (int stop = 0; WIFSTOPPED(status); stop++) { // before each call and behind it
        // Stop 0 is the child's own SIGSTOP, and a call stops it twice, so n = 1 kills it at stop
        // 2, behind its first call.
        if (stop == 2 * n) kill(child, SIGKILL);
        else ptrace(PTRACE_SYSCALL, child, nullptr, nullptr);
        waitpid(child, &status, 0);
    }
    return WIFSIGNALED(status);
}

void with_full_disk(int bytes_free, const std::function<void()> &work) {
    // By default this signal ends the process; once it is ignored, the write fails instead.
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit before;
    getrlimit(RLIMIT_FSIZE, &before);
    const rlimit small = {static_cast<rlim_t>(bytes_free), before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &small);
    work();
    setrlimit(RLIMIT_FSIZE, &before);
}
#endif
