#include <benchmark/benchmark.h>

#include "engine/base/text.h"
#include "engine/ui/font.h"

namespace kt {

// A text that was never seen before, of plain letters and with a sign that needs the shaper.
static void text_is_measured(benchmark::State& state) {
    const Font& font = Font::regular();
    int number = 0;
    for (auto _ : state) {
        const std::string text = strf(state.range(0) ? "Optimal %d m³" : "Optimal %d m", ++number);
        benchmark::DoNotOptimize(font.width(text, 13));
    }
}
BENCHMARK(text_is_measured)->Arg(0)->Arg(1);

} // namespace kt
