/*
 * Measures three things on the sample archive: unpacking and parsing its files alone, a complete
 * load into the registry, and the stats and battle power of a crowd of heroes. The first is the
 * yardstick for the second, so both read the same archive. The third loads the tables once, builds
 * its heroes outside the timed loop and times nothing but the calculations. Whoever loads through
 * CInfoMgr sets the archive path first.
 */
#include "data/CharacterInfoMgr.h"
#include "data/CharacterStat.h"
#include "data/InfoMgr.h"
#include "data/TableReader.h"
#include "lib/LZlibPackager.h"

#include <benchmark/benchmark.h>
#include <unzip.h>

// Loading all tables may cost half as much again as unpacking and parsing their files does, and the numbers of 300
// heroes (all stats and the battle power) must fit well inside a frame of 33 ms.

namespace {

constexpr char kArchive[] = SAMPLE_DIR "/data.zip";

void parseTablesOnly(benchmark::State& state)
{
    for (auto _ : state) {
        const unzFile archive = unzOpen(kArchive);
        for (int next = unzGoToFirstFile(archive); next == UNZ_OK; next = unzGoToNextFile(archive)) {
            int size = 0;
            // The unpacked text belongs to this pointer and goes at the end of the round, as the
            // document does, so freeing both is part of the measured time.
            const std::unique_ptr<char[]> text(
                LQuindle::LZlibPackager().UnzipCurrentToMemory(archive, &size, DATA_ARCHIVE_PASSWORD));
            pugi::xml_document document;
            if (!text || !document.load_buffer(text.get(), static_cast<std::size_t>(size)))
                state.SkipWithError("the sample world can't be parsed");
        }
        unzClose(archive);
    }
}
BENCHMARK(parseTablesOnly)->Unit(benchmark::kMillisecond);

void loadTables(benchmark::State& state)
{
    table::setArchivePath([] { return std::string(kArchive); });
    CInfoMgr registry;
    for (auto _ : state) {
        if (!registry.Req_Load(1))
            state.SkipWithError("the sample world can't be loaded");
        // Emptying isn't part of loading, so the clock stands still for it; the next round then
        // loads into a cleared registry.
        state.PauseTiming();
        registry.ClearAll();
        state.ResumeTiming();
    }
}
BENCHMARK(loadTables)->Unit(benchmark::kMillisecond);

// Heroes in their prime: everything equipped, every skill and weapon option in use.
std::vector<ST_Character> grownHeroes(const CharacterInfoMgr& tables, std::size_t count)
{
    std::vector<ST_Character> heroes;
    // Adds the whole list round after round and cuts the surplus afterwards: with a list of 7, 43
    // rounds make 301 heroes and resize() drops one. The list must not be empty, since nothing
    // else makes the vector grow.
    while (heroes.size() < count) {
        for (const ST_CharacterInfo& info : tables.GetCharacterInfoList()) {
            ST_Character& hero = heroes.emplace_back();
            CreateNewCharacter(info.slCharacterUniqueNumber, &tables, hero);
            hero.level = 80;
            // The same last index picks the items below, so rank and equipment belong to one
            // grade.
            hero.reinforcementRank = kHeroGrades - 1;
            hero.weaponLevel = 5;
            for (int i = 0; i < kEquipSlots; ++i)
                hero.equips[i] = {info.equipItems[kHeroGrades - 1][i], 100};
            for (int i = 0; i < kSkillSlots; ++i)
                hero.skillLevels[i] = 20;
            for (std::uint8_t i = 0; i < kWeaponOptions; ++i)
                hero.weaponOptions[i] = {i, 10};
        }
    }
    heroes.resize(count);
    return heroes;
}

void numbersOf300Heroes(benchmark::State& state)
{
    table::setArchivePath([] { return std::string(kArchive); });
    CInfoMgr registry;
    registry.Req_Load(1);
    const auto set = registry.GetLastInfos();
    if (!set) {
        state.SkipWithError("the sample world can't be loaded");
        return;
    }
    const std::vector<ST_Character> heroes = grownHeroes(*set->characters, 300);
    for (auto _ : state) {
        float sum = 0;
        for (const ST_Character& hero : heroes) {
            float base = 0;
            float bonus = 0;
            for (std::uint8_t stat = 0; stat < STAT_COUNT; ++stat)
                sum += GetCharacterStatValue_ByType(stat, hero, set->characters.get(), set->items.get(),
                    set->skills.get(), set->weapons.get(), &base, &bonus);
            sum += static_cast<float>(GetCharacterBattlePower(
                hero, set->characters.get(), set->items.get(), set->skills.get(), set->weapons.get()));
        }
        // Without a use of the sum the compiler could drop the calculations.
        benchmark::DoNotOptimize(sum);
    }
}
BENCHMARK(numbersOf300Heroes)->Unit(benchmark::kMillisecond);

}
