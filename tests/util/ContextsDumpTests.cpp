/*
 * Fills contexts, dumps them all to text and parses that text again, which proves it valid JSON
 * with an entry for each context. Quotes must come out escaped, and the stored token must not come
 * out at all.
 */
#include "diagnostics/ContextsDump.h"

#include <gmock/gmock.h>

#include <boost/json.hpp>

#include "contexts/Contexts.h"
#include "contexts/Logs.h"
#include "contexts/Plugins.h"

namespace game {

TEST(ContextsDump, ShowsEveryContextAsJsonWithoutSecrets) {
    Contexts contexts;
    contexts.logs().CreateEntity().AddLogInput("a \"quoted\" {line}", "", engine::LogType::Error, false);
    // The destroyed entity is counted as reusable, which gives the second 1 in the key looked up
    // below.
    contexts.logs().CreateEntity().Destroy();
    contexts.plugins().SetFacebookToken("secret");

    const std::string text = DumpContexts(contexts.allContexts());
    const boost::json::object dump = boost::json::parse(text).as_object();
    EXPECT_EQ(dump.size(), contexts.allContexts().size());
    const boost::json::object& logs = dump.at("Logs (1 entities, 1 reusable)").as_object();
    EXPECT_EQ(logs.size(), 1);
    EXPECT_THAT(text, testing::HasSubstr(R"("Message":"a \"quoted\" {line}")"));
    EXPECT_THAT(text, testing::Not(testing::HasSubstr("secret")));
}

}  // namespace game
