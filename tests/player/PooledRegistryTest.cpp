/*
 * Checks that a released model is emptied and reused, and that a failed add leaves no entry.
 */
#include "player/PooledRegistry.h"

struct Model {
    int value = 0;
    void Init() { value = 0; }
};

TEST(PooledRegistry, ReusesAReleasedModelEmptied)
{
    PooledRegistry<int, Model, std::less<>> registry;
    const auto build = [](int value) {
        return [value](Model& model) {
            // Add succeeds only if this returns true, so a reused model that still held its old
            // value would fail the test.
            const bool isEmptied = model.value == 0;
            model.value = value;
            return isEmptied;
        };
    };
    EXPECT_TRUE(registry.add(1, build(10)));
    EXPECT_TRUE(registry.add(2, build(20)));
    EXPECT_TRUE(registry.add(3, build(30)));
    EXPECT_FALSE(registry.add(2, build(99)));
    EXPECT_EQ(registry.find(2)->value, 20);

    const Model* released = registry.find(2);
    EXPECT_TRUE(registry.release(2));
    EXPECT_FALSE(registry.release(2));
    EXPECT_EQ(registry.find(2), nullptr);

    EXPECT_FALSE(registry.add(4, [](Model&) { return false; }));
    EXPECT_EQ(registry.find(4), nullptr);
    EXPECT_TRUE(registry.add(5, build(50)));
    // The refused add for 4 didn't lose the released model, which now serves 5.
    EXPECT_EQ(registry.find(5), released);
    EXPECT_EQ(*registry.findKey([](int key) { return key > 3; }), 5);
}
