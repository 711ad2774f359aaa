#include <gtest/gtest.h>

#include "app/common/Counter.h"
#include "app/common/QuadTree.h"
#include "app/common/WeightBasedSelection.h"
#include "engine/device/Random.h"
#include "engine/net/Compression.h"

using namespace common;

namespace {

TEST(Common, ACounterBeginsAgainAtItsThreshold) {
    Counter counter(3);
    counter.Increase();
    counter.Increase();
    EXPECT_FALSE(counter.ResetAtThreshold());
    counter.Increase();
    EXPECT_TRUE(counter.ResetAtThreshold());
    EXPECT_FALSE(counter.Peek());
}

TEST(Common, WeightsDecideWhatIsDrawn) {
    struct Fixed final : PRNG {
        void Seed(int) override {}
        int GetRandom() override { return drawn; }
        int GetInRange(int, int) override { return drawn; }
        int drawn = 0;
    } generator;
    WeightBasedSelection<char> selection(generator);
    EXPECT_THROW(selection.Select(), std::runtime_error);
    selection.AddItem(1, 'a');
    selection.AddItem(0, 'b');
    selection.AddItem(2, 'c');
    for (const char expected : {'a', 'c', 'c'}) {
        EXPECT_EQ(selection.Select(), expected) << generator.drawn;
        ++generator.drawn;
    }
    EXPECT_THROW(selection.Select(), std::runtime_error);
}

TEST(Common, GzipStreamsComeBackWholeOrNotAtAll) {
    for (const size_t size : {0, 1, 4095, 4096, 4097, 300'000}) {
        std::string bytes(size, ' ');
        for (char& byte : bytes) byte = static_cast<char>(Random::Below(256));
        EXPECT_EQ(Compression::Decompress(Compression::Compress(bytes)), bytes) << size;
    }
    const std::string zeros = Compression::Compress(std::string(1'000'000, '\0'));
    EXPECT_THROW(Compression::Decompress(zeros, 500'000), CompressionError);
    for (const size_t length : {size_t{0}, size_t{9}, zeros.size() / 2, zeros.size() - 1}) {
        EXPECT_THROW(Compression::Decompress(zeros.substr(0, length)), CompressionError) << length;
    }
    EXPECT_THROW(Compression::Decompress("no stream at all"), CompressionError);
}

TEST(Common, ShapesMeet) {
    const Rectangle square(0, 0, 10, 10), beside(10, 0, 10, 10);
    const Circle corner(13, 14, 5), closer(12, 13, 5);
    const Line across(-5, 5, 15, 6), past(-5, 11, 15, 12), cutsCorner(8, 12, 12, 8), missesCorner(9, 13, 13, 9);
    const struct {
        const Shape &a, &b;
        bool meet;
    } cases[] = {
        {square, beside, false},
        {square, Rectangle(9, 9, 5, 5), true},
        {square, corner, false},
        {square, closer, true},
        {corner, closer, true},
        {Circle(0, 0, 2), Circle(4, 0, 2), false},
        {square, across, true},
        {square, past, false},
        {square, cutsCorner, true},
        {square, missesCorner, false},
        {across, Line(5, 0, 5, 10), true},
        {across, Line(5, 7, 5, 10), false},
        {across, Circle(100, 10, 1), true},
    };
    for (const auto& one : cases) {
        EXPECT_EQ(one.a.Intersects(one.b), one.meet) << &one - cases;
        EXPECT_EQ(one.b.Intersects(one.a), one.meet) << &one - cases << " the other way round";
    }
}

struct Boat : QuadTreeItem<Boat> {
    using QuadTreeItem::QuadTreeItem;
};

// Whatever lies where, the tree finds what a look at every boat finds.
TEST(Common, ATreeFindsWhatIsThere) {
    Random::Seed(3);
    std::vector<Boat> boats;
    for (int i = 0; i < 400; ++i) {
        boats.emplace_back(Rectangle(Random::Below(97), Random::Below(97), 1 + Random::Below(5), 1 + Random::Below(5)));
    }
    QuadTree<Boat> sea({0, 0, 101, 101}, 4, 6);
    for (Boat& boat : boats) sea.Insert(boat);
    EXPECT_TRUE(sea.Splitted());
    EXPECT_EQ(sea.TotalItemCount(), boats.size());
    for (const Boat& boat : boats) {
        EXPECT_EQ(std::count(boat.parentQuadTreeNodes->begin(), boat.parentQuadTreeNodes->end(), &boat), 1);
    }
    for (int i = 0; i < 300; ++i) {
        const Rectangle place(Random::Below(100), Random::Below(100), 1 + Random::Below(30), 1 + Random::Below(30));
        std::vector<Boat*> expected, found = sea.Retrieve(place);
        for (Boat& boat : boats) {
            if (boat.bound.Intersects(place)) expected.push_back(&boat);
        }
        std::sort(found.begin(), found.end());
        EXPECT_EQ(found, expected);
        const Boat* last = expected.empty() ? nullptr : expected.back();
        EXPECT_EQ(sea.RetrieveFirst(place, [&](Boat& boat) { return &boat == last; }), last);
    }
}

}  // namespace
