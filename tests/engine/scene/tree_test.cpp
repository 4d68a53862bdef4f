/*
 * Checks the scene tree by stepping it by hand: a test builds nodes under the root, runs frames
 * with deltas it picks, and compares what was written down with what should have happened. A frame
 * is two calls, update and then finish_frame, and several tests turn on which work is put off
 * until the second. Logger nodes write into one list that the whole file shares; the fixture
 * empties it before a test, and lines() empties it at each reading. Tests of tasks, timers, tweens
 * and signals count in local variables or in the node itself instead.
 */
#include <gmock/gmock.h>

#include "engine/scene/input.h"
#include "engine/scene/task.h"
#include "engine/scene/tree.h"

using namespace kt;
using testing::ElementsAre;

// Shared by the file because a Logger holds no pointer to the fixture; SetUp must clear it, or one
// test would read the lines of another.
static std::vector<std::string> log_lines;

struct Logger : Node {
    explicit Logger(std::string name, int priority = 0) {
        this->name = std::move(name);
        set_updating(true, priority);
    }
    // Entering the tree already writes a line, so tests call lines() once after building and drop
    // the result before the frame they look at.
    void ready() override { log_lines.push_back("start " + name); }
    void update(double) override {
        log_lines.push_back(name);
        if (on_update) on_update(*this);
    }
    std::function<void(Logger&)> on_update;
};

struct TreeTest : testing::Test {
    Tree tree;
    void SetUp() override { log_lines.clear(); }
    // Work put off during the updates, such as free_later, is carried out in finish_frame, so a
    // test that needs the state between the two calls them itself.
    void frame(double delta = 0.1) {
        tree.update(delta);
        tree.finish_frame();
    }
    // Hands out the lines and leaves the list empty, so each expectation sees only what came since
    // the last reading.
    std::vector<std::string> lines() { return std::exchange(log_lines, {}); }
};

TEST_F(TreeTest, UpdatesGoByPriorityThenFromParentToChildAndFromOldToYoung) {
    auto& first = tree.root().add<Logger>("first");
    tree.root().add<Logger>("second");
    first.add<Logger>("child");
    tree.root().add<Logger>("last", 10);
    tree.root().add<Logger>("very first", -10);
    lines();
    frame();
    EXPECT_THAT(lines(), ElementsAre("very first", "first", "child", "second", "last"));
    // Moves the node behind its sibling of the same priority and takes its child along; the
    // priorities -10 and 10 still frame them all.
    first.raise();
    frame();
    EXPECT_THAT(lines(), ElementsAre("very first", "second", "first", "child", "last"));
}

TEST_F(TreeTest, ANodeAddedDuringTheUpdatesStartsAtOnceAndUpdatesInTheNextFrame) {
    auto& parent = tree.root().add<Logger>("parent");
    parent.on_update = [](Logger& self) {
        // The count keeps it to one child; without it every frame would add another.
        if (self.child_count() == 0) self.add<Logger>("child");
    };
    lines();
    frame();
    EXPECT_THAT(lines(), ElementsAre("parent", "start child"));
    frame();
    EXPECT_THAT(lines(), ElementsAre("parent", "child"));
}

TEST_F(TreeTest, ANodeMayRemoveItselfOrOthersInItsUpdate) {
    auto& a = tree.root().add<Logger>("a");
    auto& b = tree.root().add<Logger>("b");
    auto& c = tree.root().add<Logger>("c");
    const Ref<Logger> ref_a = a, ref_b = b, ref_c = c;
    // The function is stored in the node that it removes and still reads its captures afterwards,
    // so the test also needs a node to outlast its own running update.
    a.on_update = [&](Logger& self) {
        self.remove();
        EXPECT_EQ(tree.root().child_count(), 2);
        b.free_later();
        EXPECT_EQ(tree.root().child_count(), 2) << "stays readable in its place until the end of the frame";
        EXPECT_EQ(b.name, "b");
        EXPECT_FALSE(ref_a);
        // A Ref lets go as soon as the node is marked, although the node itself can still be read
        // through b.
        EXPECT_FALSE(ref_b);
        EXPECT_TRUE(ref_c);
    };
    lines();
    frame();
    // b was marked before its turn came, so it is left out of the same round of updates, while c
    // still gets its turn.
    EXPECT_THAT(lines(), ElementsAre("a", "c"));
    EXPECT_EQ(tree.root().child_count(), 1);
}

TEST_F(TreeTest, WhatIsToBeFreedGoesWithItsParent) {
    auto& ship = tree.root().add<Node>();
    const auto mark_a_part = [&] { ship.add<Node>().free_later(); };
    mark_a_part();
    // The mark must survive the way out of the tree and back in: the part is freed by the next
    // frame at its new place.
    Node& moved = tree.root().add_node(ship.take());
    frame();
    EXPECT_EQ(moved.child_count(), 0);
    mark_a_part();
    // Now the parent is destroyed with the marked part in it, before the end of the frame. The
    // finish_frame that follows must not touch the part again.
    moved.take().reset();
    frame();
    EXPECT_EQ(tree.root().child_count(), 0);
}

TEST_F(TreeTest, ANodeThatLeavesAsItEntersIsNeverAnnounced) {
    struct Shy : Node {
        void entered() override { remove(); }
    };
    std::vector<const Node*> there;
    auto& watch = tree.root().add<Node>();
    // Were node_entered sent after the node had already left, no node_left would follow, and a
    // pointer to a node that is gone would stay in the list.
    tree.node_entered.connect(&watch, [&](Node& node) { there.push_back(&node); });
    tree.node_left.connect(&watch, [&](Node& node) { std::erase(there, &node); });
    tree.root().add<Shy>();
    EXPECT_TRUE(there.empty());
}

TEST_F(TreeTest, AGroupIsWalkedWhileItShrinks) {
    for (int i = 0; i < 3; ++i) tree.root().add<Node>().join_group("ships");
    int seen = 0;
    for (Node* ship : tree.group("ships")) {
        ++seen;
        // Three steps remove three ships from the back, so the walk also comes to ships that were
        // removed in an earlier step. They must still be visited and be readable, which the call
        // of id() tries out.
        if (!tree.root().children().empty()) tree.root().children().back()->remove();
        (void)ship->id();
    }
    EXPECT_EQ(seen, 3);
    EXPECT_TRUE(tree.group("ships").empty());
}

struct Emitter : Node {
    Signal<int> happened;
};

TEST_F(TreeTest, ASignalSurvivesWhateverItsListenersDo) {
    auto& emitter = tree.root().add<Emitter>();
    auto& early = tree.root().add<Node>();
    auto& late = tree.root().add<Node>();
    std::vector<std::string> heard;
    // Emitting 1 calls this listener, which emits 2 from within, so it runs a second time before
    // the first run has gone on. Both runs then connect, and both remove nodes that may be gone
    // from the tree already.
    emitter.happened.connect(&early, [&](int value) {
        heard.push_back("early " + std::to_string(value));
        if (value == 1) emitter.happened.emit(2);
        // So many new listeners make a growing list move in memory while it is being walked.
        for (int i = 0; i < 50; ++i) emitter.happened.connect(&early, [](int) {});
        late.remove();
        emitter.remove();
    });
    emitter.happened.connect(&late, [&](int value) { heard.push_back("late " + std::to_string(value)); });
    EXPECT_EQ(emitter.happened.listeners(), 2);
    emitter.happened.emit(1);
    // late was removed in the inner run, before its turn in either emission, so it hears neither 1
    // nor 2.
    EXPECT_THAT(heard, ElementsAre("early 1", "early 2"));
}

struct Worker : Node {
    Signal<> bell;
    std::vector<std::string> steps;
    // Must be set before work() is called, since the guard counts through it at once.
    int* guards = nullptr;

    // The name is taken by value: the coroutine keeps its own copy, whereas a reference could
    // dangle after the first wait.
    Task work(std::string name) {
        struct Guard {
            int* count;
            explicit Guard(int* count) : count(count) { ++*count; }
            ~Guard() { --*count; }
        };
        // Lives in the frame of the coroutine, so the count falls when the body ends and also when
        // a waiting coroutine is destroyed.
        const Guard guard(guards);
        steps.push_back(name);
        co_await seconds(0.25);
        steps.push_back("waited");
        co_await heard(bell);
        steps.push_back("heard");
        co_await frames(2);
        steps.push_back("frames");
        co_await tween().value(0, 1, 0.1, [](double) {});
        steps.push_back("tween");
    }
    Task twice() {
        co_await work("inner");
        steps.push_back("outer");
    }
};

TEST_F(TreeTest, ATaskWaitsForTimeSignalsFramesTweensAndOtherTasks) {
    int guards = 0;
    auto& worker = tree.root().add<Worker>();
    worker.guards = &guards;
    const Task task = worker.twice();
    // The body runs up to its first wait within the call, without a frame.
    EXPECT_EQ(guards, 1);
    // Two frames make 0.2 seconds, short of the 0.25 awaited; the third makes 0.3 and lets the
    // task go on.
    frame(), frame();
    EXPECT_THAT(worker.steps, ElementsAre("inner"));
    frame();
    EXPECT_THAT(worker.steps, ElementsAre("inner", "waited"));
    // Only now does the task stand at heard(bell), so the bell is rung after the check for
    // "waited".
    worker.bell.emit();
    for (int i = 0; i < 8; ++i) frame();
    EXPECT_THAT(worker.steps, ElementsAre("inner", "waited", "heard", "frames", "tween", "outer"));
    EXPECT_TRUE(task.done());
    EXPECT_EQ(guards, 0);
}

TEST_F(TreeTest, ATaskGoesWithItsNodeAndIsNeverResumed) {
    int guards = 0;
    auto& worker = tree.root().add<Worker>();
    worker.guards = &guards;
    const Task task = worker.work("begun");
    worker.free_later();
    // Ten seconds are far beyond the wait of 0.25, yet a node that is marked must not have its
    // task resumed. The guard is still held here and is let go in finish_frame.
    tree.update(10);
    EXPECT_THAT(worker.steps, ElementsAre("begun"));
    EXPECT_EQ(guards, 1);
    tree.finish_frame();
    EXPECT_EQ(guards, 0) << "what the task held is let go while its node is whole";
    EXPECT_TRUE(task.done());
}

TEST_F(TreeTest, APausedGameStandsStillBesideOneLiveScreen) {
    tree.root().add<Logger>("game");
    auto& screen = tree.root().add<Node>();
    screen.set_always_running();
    screen.add<Logger>("screen");
    int game_timer = 0, screen_timer = 0;
    // The timer of the paused game must keep its remaining time: it stays silent through both
    // paused frames and fires in the first one after the pause.
    tree.root().children()[0]->after(0.1, [&] { ++game_timer; });
    screen.after(0.1, [&] { ++screen_timer; });
    lines();
    tree.paused = true;
    frame(1);
    EXPECT_THAT(lines(), ElementsAre("screen"));
    EXPECT_EQ(game_timer, 0);
    EXPECT_EQ(screen_timer, 1);
    auto& inner_game = screen.add<Logger>("inner game");
    // Three settings are nested here: the screen runs, the game in it pauses, and the screen
    // within that runs again.
    inner_game.set_pausing();
    auto& inner_screen = inner_game.add<Logger>("inner screen");
    inner_screen.set_always_running();
    lines();
    frame(1);
    EXPECT_THAT(lines(), ElementsAre("screen", "inner screen")) << "the nearest one to say something decides";
    // Calls the update of this one node past the pause; its child writes no line.
    inner_game.run_update(0);
    EXPECT_THAT(lines(), ElementsAre("inner game")) << "a benchmark may ask for it at any time";
    tree.paused = false;
    frame(1);
    EXPECT_EQ(game_timer, 1);
}

TEST_F(TreeTest, WhatMovesInFixedStepsIsShownSmoothly) {
    struct Body : Node {
        Body() {
            set_updating();
            set_fixed_updating();
        }
        // Keeps the place before the step as well as the one after it. From 10 with a delta of
        // 0.1, before becomes 10 and at 16, and halfway between steps 13 is shown.
        void fixed_update(double delta) override { before = std::exchange(at, at + 60 * delta); }
        void update(double) override { shown.push_back(lerp(before, at, tree()->between_steps())); }
        double before = 0, at = 0;
        std::vector<double> shown;
    };
    auto& body = tree.root().add<Body>();
    for (int i = 0; i < 144; ++i) frame(1.0 / 144);
    // The first frames are left out, because both places are 0 until a first step has been made.
    // From then on each frame must advance by 60 / 144, about 0.417, however the steps fall.
    for (size_t i = 5; i < body.shown.size(); ++i) EXPECT_NEAR(body.shown[i] - body.shown[i - 1], 60.0 / 144, 1e-9);
}

TEST_F(TreeTest, ATweenRunsItsTracksInTurnOrBesideEachOther) {
    double a = 0, b = 0;
    std::vector<std::string> ends;
    auto tween = tree.root().tween();
    tween.value(0, 10, 1, [&](double v) { a = v; }).beside().value(0, 10, 2, [&](double v) { b = v; });
    // The first call waits for the longer of the two tracks, at 2 seconds, and the second comes a
    // second later, at 3.
    tween.then([&] { ends.push_back("both"); }).wait(1).then([&] { ends.push_back("all"); });
    frame(0.5);
    EXPECT_DOUBLE_EQ(a, 5);
    EXPECT_DOUBLE_EQ(b, 2.5);
    frame(1.5);
    EXPECT_DOUBLE_EQ(b, 10);
    EXPECT_THAT(ends, ElementsAre("both"));
    frame(1);
    EXPECT_THAT(ends, ElementsAre("both", "all"));
}

TEST_F(TreeTest, ATweenThatIsReplacedLetsItsWaitersGoOn) {
    struct Fader : Node {
        Tween fade;
        bool over = false;
        Task run() {
            fade = tween();
            fade.value(0, 1, 10, [](double) {});
            co_await fade;
            over = true;
        }
    };
    auto& fader = tree.root().add<Fader>();
    // The returned Task is dropped at once, and the coroutine has to go on without it.
    fader.run();
    // None of the 10 seconds has passed. Were the waiter not woken by the stop, it would hang for
    // good.
    fader.fade.stop();
    frame();
    EXPECT_TRUE(fader.over);
}

TEST_F(TreeTest, CallsLeftForTheEndOfTheFrameRunInIt) {
    std::vector<std::string> calls;
    tree.root().call_later([&] {
        calls.push_back("first");
        // Left while the calls are being run, and still due in the same frame, as only one frame
        // follows.
        tree.root().call_later([&] { calls.push_back("second"); });
    });
    auto& gone = tree.root().add<Node>();
    // Goes with its node, which leaves the tree before the frame ends.
    gone.call_later([&] { calls.push_back("never"); });
    gone.remove();
    frame();
    EXPECT_THAT(calls, ElementsAre("first", "second"));
}

TEST_F(TreeTest, TheSceneIsReplacedAtTheEndOfTheFrameAndServicesStay) {
    // Static because a local class cannot use the ordinary variables of the function around it.
    static int alive = 0;
    struct Scene : Node {
        Scene() { EXPECT_EQ(++alive, 1) << "the old scene is gone before the new one is made"; }
        ~Scene() override { --alive; }
    };
    auto& service = tree.root().add<Node>();
    // Takes a function rather than a finished scene, so that the old scene can be destroyed before
    // the new one is made.
    tree.change_scene([] { return std::make_unique<Scene>(); });
    EXPECT_EQ(tree.scene(), nullptr);
    frame();
    const auto first = tree.scene()->id();
    tree.reload_scene();
    EXPECT_EQ(tree.scene()->id(), first);
    frame();
    EXPECT_NE(tree.scene()->id(), first);
    EXPECT_TRUE(service.in_tree());
    tree.scene()->remove();
    EXPECT_EQ(tree.scene(), nullptr);
    // Works without a current scene too, since the function of the last change is kept.
    tree.reload_scene();
    frame();
    EXPECT_NE(tree.scene(), nullptr);
}

TEST_F(TreeTest, ASceneMayAskForTheNextWhileItIsMade) {
    std::string seen;
    tree.change_scene([&, name = std::string("a name that has memory of its own")] {
        // Replaces the stored function while that very function runs. The name it captured is read
        // afterwards, so the running one must be kept alive until it returns.
        tree.change_scene([&] {
            seen += ", then the next";
            return std::make_unique<Node>();
        });
        seen = name;
        return std::make_unique<Node>();
    });
    frame(), frame();
    EXPECT_EQ(seen, "a name that has memory of its own, then the next");
}

TEST_F(TreeTest, InputClimbsFromTheLastChildToTheRootUntilUsed) {
    struct Listener : Node {
        Listener(std::string name, bool uses) : uses(uses) {
            this->name = std::move(name);
            listen(InputStage::GAME);
        }
        void input(InputEvent& event, InputStage) override {
            log_lines.push_back(name);
            if (uses) event.use();
            if (silences) silences->listen(InputStage::GAME, false);
        }
        bool uses;
        Node* silences = nullptr;
    };
    auto& root = tree.root().add<Listener>("root", false);
    root.add<Listener>("older", true);
    root.add<Listener>("younger", false).add<Listener>("child", false);
    InputEvent event;
    tree.send_input(event, InputStage::GAME);
    EXPECT_THAT(lines(), ElementsAre("child", "younger", "older"));
    EXPECT_TRUE(event.used);

    auto& youngest = root.add<Listener>("youngest", false);
    // Silences "older" while the event is on its way. It is passed by although it was listening
    // when the event was sent, and as nobody uses the event now, it reaches the root.
    youngest.silences = root.children()[0].get();
    // The same event is sent again, and a used one would not climb.
    event.used = false;
    tree.send_input(event, InputStage::GAME);
    EXPECT_THAT(lines(), ElementsAre("youngest", "child", "younger", "root")) << "who no longer listens hears nothing";
}
