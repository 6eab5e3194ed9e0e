/*
 * Puts real requests to a small local web server that can misbehave on purpose, and checks what
 * the caller is told. The helper owns a game and turns it until an answer has come, since answers
 * are handed over while the game runs. The tests cover redirects, broken and endless answers,
 * bodies sent and files written, and requests whose owner is gone or which were dropped.
 */
#include "engine/net/web.h"

#include <gtest/gtest.h>

#include <fstream>

#include "tests/support/temp_folder.h"
#include "tests/support/web_server.h"

using namespace engine;

namespace {

struct Asker {
    Game game;
    Game::Use use{game};
    std::vector<WebAnswer> answers;

    int ask(WebRequest request) {
        // The callback keeps a pointer to this Asker, which must therefore stay in place while a
        // request is under way.
        return game.state<Web>().ask(game.root(), std::move(request),
                                     [this](const WebAnswer& it) { answers.push_back(it); });
    }
    WebAnswer answer(WebRequest request) {
        // wait() stops as soon as the list is not empty, so an earlier answer left in it would be
        // taken for the new one.
        answers.clear();
        ask(std::move(request));
        wait();
        // The -1 stands for no answer at all within the minute, so that such a case fails its
        // check instead of reading an empty list.
        return answers.empty() ? WebAnswer{.result = -1} : answers[0];
    }
    void wait() {
        for (int i = 0; i < 6000 && answers.empty(); ++i) {  // a minute
            game.turn(0.01);
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        }
    }
};

using Fault = WebServer::Fault;

}  // namespace

TEST(Web, TellsWhatCameAndWhatWentWrong) {
    WebServer server;
    server.pages()["/right"] = {.body = "hello"};
    server.pages()["/moved"] = {.status = 302, .head = "Location: /right\r\n"};
    // A redirect may not lead from the web to a local file: the case below expects to be left with
    // the 302 itself.
    server.pages()["/outside"] = {.status = 302, .head = "Location: file:///etc/passwd\r\n"};
    server.pages()["/ring"] = {.status = 302, .head = "Location: /ring\r\n"};
    server.pages()["/cut"] = {.body = "half", .fault = Fault::cut};
    server.pages()["/endless"] = {.fault = Fault::endless};
    server.pages()["/silent"] = {.fault = Fault::silent};
    struct Case {
        std::string path;
        bool ok;
        int status;
        std::string body;
    };
    Asker asker;
    for (const Case& it :
         {Case{"/right", true, 200, "hello"}, Case{"/moved", true, 200, "hello"},
          Case{"/none", false, 404, "nothing here"}, Case{"/outside", false, 302, ""},
          Case{"/ring", false, 302, ""}, Case{"/cut", false, 200, "half"}, Case{"/silent", false, 0, ""}}) {
        // The silent page ends only by running out of time, so it gets one second; status 0 then
        // means that no reply was read.
        const float patience = it.path == "/silent" ? 1 : 60;
        const WebAnswer answer = asker.answer({.address = server.address() + it.path, .seconds = patience});
        EXPECT_EQ(answer.ok(), it.ok) << it.path;
        EXPECT_EQ(answer.status, it.status) << it.path;
        EXPECT_EQ(answer.body, it.body) << it.path;
    }
    // The body has no end, so the limit of 1048576 bytes has to stop it, and the result must say
    // that it failed.
    const WebAnswer endless = asker.answer({.address = server.address() + "/endless", .at_most = 1 << 20});
    EXPECT_NE(endless.result, 0);
    EXPECT_LE(endless.body.size(), 1u << 20);
    EXPECT_NE(asker.answer({.address = "file:///etc/passwd"}).result, 0);
}

TEST(Web, SendsABodyAndWritesAnAnswerToAFile) {
    TempFolder folder;
    WebServer server;
    server.pages()["/big"] = {.body = std::string(3'000'000, 'b')};
    server.pages()["/put"] = {};
    Asker asker;
    EXPECT_TRUE(asker.answer({.address = server.address() + "/big", .to_file = folder.path + "/big"}).ok());
    EXPECT_EQ(std::filesystem::file_size(folder.path + "/big"), 3'000'000u);
    EXPECT_TRUE(asker
                    .answer({.address = server.address() + "/put",
                             .method = "PUT",
                             .body = "a report",
                             .headers = {"Content-Type: text/plain; charset=utf-8"}})
                    .ok());
    const WebServer::Asked last = server.asked().back();
    EXPECT_EQ(last.method, "PUT");
    EXPECT_EQ(last.body, "a report");
    EXPECT_NE(last.head.find("Content-Type: text/plain; charset=utf-8"), std::string::npos);
}

TEST(Web, WhoIsGoneHearsNothing) {
    WebServer server;
    server.pages()["/slow"] = {.body = std::string(100'000, 's'), .fault = Fault::slow};
    server.pages()["/right"] = {.body = "hello"};
    Asker asker;
    Object& short_lived = asker.game.root().add<Object>();
    Web& web = asker.game.state<Web>();
    int heard = 0;
    web.ask(short_lived, {.address = server.address() + "/right"}, [&](const WebAnswer&) { ++heard; });
    // Freed before the game has turned, so the answer finds its owner gone and must not call the
    // function.
    short_lived.free();
    const int dropped = asker.ask({.address = server.address() + "/slow"});
    web.drop(dropped);
    asker.ask({.address = server.address() + "/right"});
    asker.wait();
    // Of the Asker's two requests the slow one was dropped, so the single answer is the one for
    // /right.
    EXPECT_EQ(asker.answers.size(), 1u);
    EXPECT_EQ(heard, 0);
    // The Asker is declared after the server and so is destroyed first, with this request still
    // open and the server still running.
    asker.ask({.address = server.address() + "/slow"});  // the game ends before it does
}
