/*
 * Measures one update of a node tree in which few nodes have work, together with the end of the
 * frame.
 */
#include <benchmark/benchmark.h>

#include "engine/scene/tree.h"

using namespace kt;

// A busy system: 10,000 nodes of which 300 have something to do.
static void a_frame_of_a_large_tree(benchmark::State& state) {
    struct Worker : Node {
        // Marks the node as one to update; the plain nodes beside it never ask for that.
        Worker() { set_updating(); }
        void update(double delta) override { age += delta; }
        double age = 0;
    };
    Tree tree;
    // 100 branches with 96 idle nodes and 3 workers each: 100 * (1 + 96 + 3) = 10,000.
    for (int i = 0; i < 100; ++i) {
        Node& branch = tree.root().add<Node>();
        for (int k = 0; k < 96; ++k) branch.add<Node>();
        for (int k = 0; k < 3; ++k) branch.add<Worker>();
    }
    for (auto _ : state) {
        tree.update(1.0 / 60);
        tree.finish_frame();
    }
}
BENCHMARK(a_frame_of_a_large_tree);
