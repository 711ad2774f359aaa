#include "engine/device/Threads.h"

#include <unistd.h>

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

#include "engine/device/Log.h"

namespace {

struct Posted {
    std::mutex lock;
    std::vector<std::function<void()>> waiting;
};
Posted& posted() {
    static Posted& all = *new Posted;  // never destroyed: other threads may post until the very end
    return all;
}

// Ends with the program, after all that it was given: a file that was to be written is written.
class Worker {
public:
    Worker() : thread([this] { Run(); }) {}
    ~Worker() {
        {
            std::lock_guard guard(lock);
            ending = true;
        }
        changed.notify_all();
        thread.join();
    }

    void Add(std::shared_ptr<Background::Job> job) {
        if (getpid() != process) {  // a forked process has no worker thread
            job->Do();
            return MainThread::Post([job = std::move(job)] { job->HandOver(); });
        }
        {
            std::lock_guard guard(lock);
            jobs.push_back(std::move(job));
        }
        changed.notify_all();
    }
    void Finish() {
        if (std::this_thread::get_id() == thread.get_id() || getpid() != process) return;
        std::unique_lock guard(lock);
        changed.wait(guard, [this] { return jobs.empty() && !busy; });
    }

private:
    void Run() {
        std::unique_lock guard(lock);
        while (true) {
            changed.wait(guard, [this] { return !jobs.empty() || ending; });
            if (jobs.empty()) return;
            std::shared_ptr<Background::Job> job = std::move(jobs.front());
            jobs.pop_front();
            busy = true;
            guard.unlock();
            job->Do();
            MainThread::Post([job = std::move(job)] { job->HandOver(); });
            guard.lock();
            busy = false;
            changed.notify_all();
        }
    }

    std::mutex lock;
    std::condition_variable changed;
    std::deque<std::shared_ptr<Background::Job>> jobs;
    bool busy = false, ending = false;
    const pid_t process = getpid();
    std::thread thread;  // last: it uses all the others
};
Worker& WorkerFor(Background::Queue queue) {
    static Worker workers[2];  // the last one ends first: it may wait for the other's work
    return workers[static_cast<size_t>(queue)];
}

}  // namespace

void MainThread::Post(std::function<void()> work) {
    std::lock_guard guard(posted().lock);
    posted().waiting.push_back(std::move(work));
}

std::vector<std::function<void()>> MainThread::TakePosted() {
    std::lock_guard guard(posted().lock);
    return std::exchange(posted().waiting, {});
}

void Background::Add(std::shared_ptr<Job> job, Queue queue) {
    WorkerFor(queue).Add(std::move(job));
}
void Background::Finish(Queue queue) {
    WorkerFor(queue).Finish();
}
void Background::Finish() {
    Finish(Queue::Work);
    Finish(Queue::Disk);
}

void Background::LogFailure(const std::exception_ptr& failure) {
    try {
        std::rethrow_exception(failure);
    } catch (const std::exception& error) {
        Log::Write(Log::Error, std::string("background work failed: ") + error.what());
    } catch (...) {
        Log::Write(Log::Error, "background work failed");
    }
}
