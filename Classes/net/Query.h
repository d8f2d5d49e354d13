// A question to a part that the asker doesn't know, posted as a notice. Whoever observes the notice may answer.
#pragma once

#include "engine/base/Object.h"
#include "engine/event/NotificationCenter.h"

#include <cstdint>
#include <string>
#include <vector>

class Query final : public engine::Object {
public:
    explicit Query(std::int64_t subject)
        : about(subject)
    {
    }

    void answer(std::int64_t value)
    {
        number = value;
        isAnswered = true;
    }
    void answerWith(engine::Object* value)
    {
        object = value;
        isAnswered = true;
    }

    const std::int64_t about; // a hero, an item: as the notice has it
    bool isAnswered = false;
    std::int64_t number = 0;
    engine::RefPtr<engine::Object> object; // the answer, or what is asked about where that is no number
    std::vector<int> numbers;
};

inline engine::RefPtr<Query> ask(const std::string& notice, std::int64_t about = 0)
{
    auto query = engine::make<Query>(about);
    engine::notifications().post(notice, query);
    return query;
}
