/*
 * Translates bet masks into fields, numbers and bet types, and numbers into colours and angles. In
 * a mask, bit n stands for the cell type with the value n, so one mask can hold several cells.
 * TypesOf unpacks the bits, and the other mask functions build on it.
 */
#include "minigames/roulette/RouletteTable.h"

#include <algorithm>

#include "util/Enum.h"
#include "util/Logger.h"

namespace game {

static std::vector<int> NumbersIn(RouletteCellType field) {
    switch (field) {
        case RouletteCellType::OneToSix: return {1, 2, 3, 4, 5, 6};
        case RouletteCellType::FourToNine: return {4, 5, 6, 7, 8, 9};
        case RouletteCellType::SevenToTwelve: return {7, 8, 9, 10, 11, 12};
        case RouletteCellType::TwoToOneRowOne: return {3, 6, 9, 12};
        case RouletteCellType::TwoToOneRowTwo: return {2, 5, 8, 11};
        case RouletteCellType::TwoToOneRowThree: return {1, 4, 7, 10};
        case RouletteCellType::Even: return {2, 4, 6, 8, 10, 12};
        case RouletteCellType::Odd: return {1, 3, 5, 7, 9, 11};
        // ColorOf goes by this list alone. Red and black share no number and together make up 1 to
        // 12, so a change in one needs the opposite change in the other.
        case RouletteCellType::Red: return {1, 3, 5, 8, 10, 12};
        case RouletteCellType::Black: return {2, 4, 6, 7, 9, 11};
        case RouletteCellType::Split:
        case RouletteCellType::Threeline:
        // These cells only name the kind of bet. Their numbers have bits of their own in the mask:
        // a split over 5 and 6 has the bits of 5, 6 and Split, and NumbersOf gives 5 and 6.
        case RouletteCellType::Corner: return {};
        default: return {static_cast<int>(field)};
    }
}

static std::vector<RouletteCellType> TypesOf(int mask) {
    std::vector<RouletteCellType> types = ValuesOf<RouletteCellType>();
    // The shift binds before the &, so this tests a single bit.
    std::erase_if(types, [mask](RouletteCellType type) { return !(mask >> static_cast<int>(type) & 1); });
    return types;
}

std::vector<int> NumbersOf(int mask) {
    std::vector<int> numbers;
    // Fields that overlap give a number twice: even with red would list 8, 10 and 12 again.
    for (const RouletteCellType type : TypesOf(mask)) std::ranges::copy(NumbersIn(type), std::back_inserter(numbers));
    return numbers;
}

std::vector<RouletteCellType> FieldsUnder(int mask) {
    std::vector<RouletteCellType> fields = TypesOf(mask);
    // Adds the number cells a field covers: OneToSix becomes seven fields, itself and 1 to 6.
    // Cells already there are not added again.
    for (const int number : NumbersOf(mask))
        if (const RouletteCellType field(static_cast<RouletteCellType>(number)); !std::ranges::count(fields, field))
            fields.push_back(field);
    return fields;
}

BetCellType BetTypeOf(int mask) {
    const std::vector<RouletteCellType> types = TypesOf(mask);
    const auto has = [&](RouletteCellType type) { return std::ranges::count(types, type) > 0; };
    // Tested before the switch, since such masks carry number bits too, and one of those at the
    // front would make them Straight.
    if (has(RouletteCellType::Split)) return BetCellType::Split;
    if (has(RouletteCellType::Threeline)) return BetCellType::Threeline;
    if (has(RouletteCellType::Corner)) return BetCellType::Corner;
    if (types.empty()) {
        Log().Error("Can't convert mask '{0}' into BetCellType", mask);
        return BetCellType::None;
    }
    switch (types.front()) {
        case RouletteCellType::OneToSix:
        case RouletteCellType::FourToNine:
        case RouletteCellType::SevenToTwelve: return BetCellType::HalfDozen;
        case RouletteCellType::TwoToOneRowOne:
        case RouletteCellType::TwoToOneRowTwo:
        case RouletteCellType::TwoToOneRowThree: return BetCellType::Column;
        case RouletteCellType::Even: return BetCellType::Even;
        case RouletteCellType::Odd: return BetCellType::Odd;
        case RouletteCellType::Red: return BetCellType::Red;
        case RouletteCellType::Black: return BetCellType::Black;
        default: return BetCellType::Straight;
    }
}

FieldColor ColorOf(int number) {
    if (number == 0) return FieldColor::Green;
    // Whatever is neither 0 nor in the red list is black, even a number above 12.
    return std::ranges::count(NumbersIn(RouletteCellType::Red), number) ? FieldColor::Red : FieldColor::Black;
}

float AngleOf(int number) {
    // One entry for each number from 0 to 12, found by index; any other number gives 0.
    constexpr float angles[] = {-41, 180, -14, 236, 97, 125, 41, 264, 291, 152, 69, 208, 13};
    return number >= 0 && number < static_cast<int>(std::size(angles)) ? angles[number] : 0;
}

}  // namespace game
