// Bakes the text files of assets/ into what the game loads. Only what changed is made again; what is broken or missing
// is reported with its file, and the program fails.
#include <atomic>
#include <cstdio>
#include <map>
#include <mutex>
#include <set>
#include <thread>

#include "bake/Job.h"
#include "engine/base/AssetFolder.h"
#include "engine/base/CommandLine.h"
#include "engine/base/Text.h"

using namespace engine;

namespace {

// A changed baker bakes everything anew.
std::uint64_t hashOfSources() {
    files::Path folder = assetFolder() / "../tools/bake";
    std::uint64_t hash = hashOf({});
    for (const std::string& name : files::list(folder)) hash = hashOf(files::read(folder / name).value_or(""), hash);
    return hash;
}

// The hash of the inputs of everything in the output folder, one "hash name" a line.
using Record = std::map<std::string, std::string>;
const char* const kRecord = "baked.txt";

Record readRecord() {
    Record record;
    for (const std::string& line : split(files::read(bakedFolder() / kRecord).value_or(""), '\n'))
        if (std::size_t blank = line.find(' '); blank != std::string::npos)
            record[line.substr(blank + 1)] = line.substr(0, blank);
    return record;
}

void writeRecord(const Record& record) {
    std::string content;
    for (const auto& [name, hash] : record) content += join(hash, " ", name, "\n");
    files::write(bakedFolder() / kRecord, content);
}

class Oven {
public:
    explicit Oven(const Jobs& jobs) : jobs_(jobs), before_(readRecord()), sources_(hashOfSources()) {}

    bool bake() {
        std::vector<const Job*> due;
        for (const Job& job : jobs_) {
            std::string hash = text(hashOf(text(job.inputs), sources_));
            auto old = before_.find(job.name);
            bool isFile = job.name.find('/') != std::string::npos;
            if (old != before_.end() && old->second == hash && (!isFile || files::exists(bakedFolder() / job.name)))
                after_[job.name] = hash;
            else
                due.push_back(&job), hashes_[&job] = hash;
        }
        std::atomic<std::size_t> next{0};
        std::vector<std::thread> crew;
        for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()) && i < due.size(); ++i)
            crew.emplace_back([&] {
                for (std::size_t k; (k = next++) < due.size();) run(*due[k]);
            });
        for (std::thread& t : crew) t.join();

        std::set<std::string_view> wanted;
        for (const Job& job : jobs_) wanted.insert(job.name);
        for (const auto& [name, hash] : before_)
            if (!wanted.count(name)) files::remove(bakedFolder() / name);
        if (after_ != before_) writeRecord(after_);
        if (!due.empty())
            std::printf("baked %zu of %zu\n", due.size() - static_cast<std::size_t>(failures_), jobs_.size());
        return failures_ == 0;
    }

private:
    void run(const Job& job) {
        std::string error;
        try {
            std::string content = job.make();
            if (!content.empty()) {
                files::makeFolder((bakedFolder() / job.name).parent_path());
                files::write(bakedFolder() / job.name, content, &error);
            }
        } catch (const std::exception& e) {
            error = e.what();
        }
        std::lock_guard lock(mutex_);
        if (error.empty()) {
            after_[job.name] = hashes_[&job];
        } else {
            ++failures_;
            std::fprintf(stderr, "%s\n", error.c_str());
        }
    }

    const Jobs& jobs_;
    const Record before_;
    Record after_;
    std::map<const Job*, std::string> hashes_;
    std::uint64_t sources_;
    std::mutex mutex_;
    int failures_ = 0;
};

}  // namespace

int main(int argc, char** argv) {
    CommandLine line("bake: makes what the game loads from the text files of assets/, as far as they have changed", {});
    if (!line.read(argc, argv)) return line.status();
    Jobs jobs;
    try {
        addDrawings(jobs);
        addCards(jobs);
        addRigs(jobs);
        addSounds(jobs);
        addMusic(jobs);
    } catch (const std::exception& e) {
        std::fprintf(stderr, "%s\n", e.what());
        return 1;
    }
    return Oven(jobs).bake() ? 0 : 1;
}
