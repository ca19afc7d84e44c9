/*
 * Holds the Markdown documents to the project: one test looks up the paths and words in
 * backquotes, the other compares each fenced sample with the file it names. Both must run in the
 * project's root, as their paths are relative to it. Lines are read without leading spaces, so a
 * sample may be indented differently from its file.
 */
#include <algorithm>
#include <array>
#include <deque>
#include <filesystem>
#include <gtest/gtest.h>
#include <sstream>
#include <unordered_set>

#include "platform/system/Files.h"

using namespace Platform;

namespace {

using Lines = std::vector<std::string>;

Lines LinesOf(const std::string& path) {
    std::istringstream text(*Files::ReadAll(path));
    Lines lines;
    // A line of spaces alone gives npos, which min turns into the line's size, so it becomes empty
    // instead of throwing.
    for (std::string line; std::getline(text, line);)
        lines.push_back(line.substr(std::min(line.find_first_not_of(' '), line.size())));
    return lines;
}

std::vector<std::string_view> WordsOf(std::string_view text) {
    // The cast matters for UTF-8: isalnum is undefined for a negative char.
    const auto isPart = [](char letter) { return letter == '_' || std::isalnum(uint8_t(letter)); };
    std::vector<std::string_view> words;
    for (auto end = text.begin(); end != text.end();) {
        const auto begin = std::find_if(end, text.end(), isPart);
        end = std::find_if_not(begin, text.end(), isPart);
        if (begin != end) words.emplace_back(begin, end);
    }
    return words;
}

std::vector<std::string> Documents() {
    std::vector<std::string> documents{"README.md", "ARCHITECTURE.md", "CREDITS.md"};
    for (const Files::Entry& entry : *Files::List("docs"))
        if (entry.Name.ends_with(".md")) documents.push_back("docs/" + entry.Name);
    return documents;
}

// All that the documents can speak of.
struct Project {
    std::string Paths = "\n";  // a line for each
    std::unordered_set<std::string_view> Words;
    // Words points into these strings. A deque leaves its elements in place when it grows at the
    // end, whereas a vector would move them.
    std::deque<std::string> Texts;  // in which the words stand

    Project() {
        namespace fs = std::filesystem;
        for (fs::recursive_directory_iterator entry("."), end; entry != end; ++entry) {
            const std::string path = entry->path().string().substr(2);
            if (path == "build" || path == ".git") {
                entry.disable_recursion_pending();
                continue;
            }
            Paths += '/' + path + (entry->is_directory() ? "/\n" : "\n");
            const bool isText = !path.ends_with(".md") && !path.ends_with(".png") && !path.ends_with(".jpg");
            // A larger file adds its path but not its words.
            if (entry->is_directory() || !isText || entry->file_size() > 1 << 20) continue;
            Texts.push_back(*Files::ReadAll(path));
            for (const std::string_view word : WordsOf(Texts.back())) Words.insert(word);
        }
    }

    // A path may begin at any folder, and a template's lacks its ending.
    bool Has(const std::string& path) const {
        // The slash and the line break bind both ends: "Mediator.h" finds
        // "/world/mediators/Mediator.h", but "ediator.h" does not.
        const std::string sought = '/' + path.substr(path.starts_with("./") ? 2 : 0);
        return std::ranges::any_of(std::array{"\n", "/\n", ".json\n"}, [&](const char* ending) {
            return Paths.find(sought + ending) != Paths.npos;
        });
    }
};

// A line "…" stands for those that the sample leaves out.
bool IsPiece(const Lines& sample, const Lines& file) {
    for (auto begin = file.begin(); begin != file.end(); ++begin) {
        auto at = begin;
        bool isPiece = true, leavesOut = false;
        for (const std::string& line : sample) {
            // After a "…" the search jumps to the next place where this line stands; the "…"
            // itself is not compared.
            if (std::exchange(leavesOut, line == "…")) at = std::find(at, file.end(), line);
            if (!leavesOut) isPiece = isPiece && at != file.end() && *at++ == line;
        }
        if (isPiece) return true;
    }
    return false;
}

// What is between `these`: paths are there, and each word stands somewhere in the project.
TEST(Documents, NameOnlyWhatIsThere) {
    const Project project;
    for (const std::string& document : Documents()) {
        bool isSample = false;
        for (const std::string& line : LinesOf(document)) {
            if (line.starts_with("```")) isSample = !isSample;
            std::istringstream spans(isSample ? "" : line);
            std::string code;
            // The first read skips the text before a backquote, the second takes what follows up
            // to the next one.
            while (std::getline(spans, code, '`') && std::getline(spans, code, '`')) {
                // Code with spaces, wildcards, calls or templates is no path and is checked word
                // by word.
                const bool isPath =
                    (code.find('/') != code.npos || code.ends_with(".cpp") || code.ends_with(".h")) &&
                    code.find_first_of(" <(*~:@\"") == code.npos;
                if (isPath && !code.starts_with("build/")) {
                    EXPECT_TRUE(project.Has(code)) << document << ": " << code;
                } else {
                    for (const std::string_view word : WordsOf(code))
                        EXPECT_TRUE(project.Words.contains(word)) << document << ": " << code;
                }
            }
        }
    }
}

// ```cpp world/mediators/Mediator.h
TEST(Documents, QuoteWhatStandsInTheFile) {
    for (const std::string& document : Documents()) {
        std::optional<std::string> file;
        Lines sample;
        for (const std::string& line : LinesOf(document)) {
            if (!line.starts_with("```")) {
                if (file) sample.push_back(line);
            } else if (!file) {
                // A set file means that a sample is open. Without a space, npos + 1 is 0 and the
                // whole line is taken for the path, which fails below.
                file = line.substr(line.find(' ') + 1);
                ASSERT_TRUE(Files::Exists(*file))
                    << document << ": a sample says from which file it is: " << line;
            } else {
                EXPECT_TRUE(IsPiece(sample, LinesOf(*file)))
                    << document << ", no longer in " << *file << ": " << sample[0];
                file.reset();
                sample.clear();
            }
        }
    }
}

}
