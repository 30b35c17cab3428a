/*
 * Feeds subjects by hand and compares, as a list of texts, what listeners hear from the operators
 * built on them. Hear writes values, failures and completions into one shared list, and TakeHeard
 * empties it, so an expectation covers what came since the last take. The order of the entries is
 * compared, which makes the order of subscribing and sending part of a test. Where time matters, a
 * test runs frames of a tenth of a second, so .2 means two of them.
 */
#include "Stepped.h"
#include "engine/rx/Observable.h"

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using Texts = std::vector<std::string>;

/// Listens to a stream of numbers and writes down what it hears.
class StreamTests : public Stepped {
protected:
    template <class T>
    Subscription Hear(const Observable<T>& stream) {
        return stream([this](const T& value) { heard.push_back(testing::PrintToString(value)); },
                      [this](std::exception_ptr) { heard.push_back("failed"); },
                      [this] { heard.push_back("completed"); });
    }
    Texts TakeHeard() { return std::exchange(heard, {}); }

    Texts heard;
};

const std::runtime_error noLuck("no luck");

}  // namespace

TEST_F(StreamTests, OperatorsChangeWhatIsHeard) {
    const Subject<int> a, b;
    const struct {
        Observable<int> stream;
        Texts heard;
    } cases[] = {
        {a.observable().Map([](int value) { return value * 10; }), {"10", "20", "30", "completed"}},
        {a.observable().Filter([](int value) { return value != 2; }), {"1", "3", "completed"}},
        {a.observable().StartWith(0), {"0", "1", "2", "3", "completed"}},
        {a.observable().First(), {"1", "completed"}},
        {a.observable().First([](int value) { return value > 1; }), {"2", "completed"}},
        {a.observable().Merge(b), {"1", "7", "2", "3", "failed"}},
        {a.observable().Merge(b.observable().SwallowError()), {"1", "7", "2", "3", "completed"}},
        {a.observable().Map([](int value) { return value < 2 ? value : throw noLuck; }), {"1", "failed"}},
        {rx::Just(5).Merge(rx::Throw<int>(noLuck)), {"5", "failed"}},
        {rx::Never<int>(), {}},
    };
    std::vector<Texts> heard(std::size(cases));
    Subscriptions subscriptions;
    for (std::size_t i = 0; i < heard.size(); ++i) {
        // Copies i, because the numbers arrive after the loop has moved on. The outer list is
        // taken by reference and has its full size already, so each listener writes into its own
        // entry.
        const auto add = [&, i](std::string text) { heard[i].push_back(std::move(text)); };
        subscriptions += cases[i].stream([=](int value) { add(std::to_string(value)); },
                                         [=](std::exception_ptr) { add("failed"); }, [=] { add("completed"); });
    }
    // b fails before a completes. So the plain merge hears 1, 7, 2, 3 and then the failure, while
    // the one with SwallowError passes over b's end and completes with a.
    a.Next(1);
    b.Next(7);
    a.Next(2);
    a.Next(3);
    b.Fail(std::make_exception_ptr(noLuck));
    a.Complete();
    a.Next(4);
    for (std::size_t i = 0; i < heard.size(); ++i) EXPECT_EQ(heard[i], cases[i].heard) << i;
}

TEST_F(StreamTests, ZipWaitsForAllAndEndsWithTheFirstFailure) {
    const Subject<int> a, b;
    const Subject<std::string> text;
    const Subscription pairs = Hear(rx::Zip(a.observable(), text.observable()));
    const Subscription lists = Hear(rx::Zip(std::vector<Observable<int>>{a, b}));
    a.Next(1);
    a.Next(2);
    EXPECT_THAT(heard, IsEmpty());
    text.Next("one");
    b.Next(10);
    EXPECT_THAT(TakeHeard(), ElementsAre("(1, \"one\")", "{ 1, 10 }"));
    // The failure ends the lists at once, though a 2 still waits there. Completing a does not end
    // the pairs yet, because their 2 has no partner; "two" brings it, and then the end follows.
    b.Fail(std::make_exception_ptr(noLuck));
    a.Complete();
    text.Next("two");
    EXPECT_THAT(TakeHeard(), ElementsAre("failed", "(2, \"two\")", "completed"));

    const Subscription nothing = Hear(rx::Zip(std::vector<Observable<int>>()));
    const Subscription none = Hear(rx::CombineAll(std::vector<Observable<int>>()));
    EXPECT_THAT(TakeHeard(), ElementsAre("{}", "completed", "completed"));
    const Subscription newest =
        Hear(rx::CombineAll(std::vector<Observable<int>>{rx::Just(1), rx::Just(2).StartWith(0)}));
    EXPECT_THAT(TakeHeard(), ElementsAre("{ 1, 0 }", "{ 1, 2 }", "completed"));
}

TEST_F(StreamTests, RetriesTellEveryFailure) {
    int attempts = 0, failures = 0;
    const Observable<int> flaky([&](Observer<int> observer) {
        if (++attempts % 3 == 0) observer.next(attempts);
        observer.failed(std::make_exception_ptr(noLuck));
        return Subscription();
    });
    // Two attempts in all, .2 seconds or two frames apart. The callback hears both failures, the
    // listener only the last.
    const Subscription first = Hear(flaky.Retry(2, .2, [&](std::exception_ptr) { ++failures; }));
    EXPECT_EQ(attempts, 1);
    Frame();
    EXPECT_EQ(attempts, 1);
    Frame();
    EXPECT_EQ(attempts, 2);
    EXPECT_EQ(failures, 2);
    EXPECT_THAT(TakeHeard(), ElementsAre("failed"));

    // This is the third attempt, so it gives 3 at once. First completes on it, and the failure
    // right behind it is neither heard nor retried.
    const Subscription second = Hear(flaky.Retry(3).First());
    EXPECT_THAT(TakeHeard(), ElementsAre("3", "completed"));

    Subscription third = Hear(flaky.Retry(9, .1));
    // The fourth attempt has failed already, and the next is due in a frame. Ending the
    // subscription calls that off, so the count stays at 4.
    third.End();
    Frames(5);
    EXPECT_EQ(attempts, 4);
}

TEST_F(StreamTests, TimeIsTheStagesOwn) {
    const Subject<int> source;
    const Subscription timeout = Hear(source.observable().Timeout(.2));
    Frame();
    // A value starts the time anew: the next frame is only .1 seconds after it, the one after that
    // .2, which is the limit.
    source.Next(1);
    Frame();
    EXPECT_THAT(TakeHeard(), ElementsAre("1"));
    Frame();
    EXPECT_THAT(TakeHeard(), ElementsAre("failed"));

    int frames = 0;
    const Subscription every = rx::EveryFrame()([&](Unit) { ++frames; });
    // The counter subscribed first, so it has counted the third frame when Map reads it.
    const Subscription later = Hear(rx::Frames(3).Map([&](Unit) { return frames; }));
    const Subscription queued = Hear(rx::Just(7).ObserveOnMainThread());
    EXPECT_THAT(heard, IsEmpty());
    Frames(5);
    EXPECT_THAT(TakeHeard(), ElementsAre("7", "completed", "3", "completed"));
}

TEST_F(StreamTests, SubjectsRememberAsMuchAsTheyShould) {
    const Subject<int> plain;
    const ReplaySubject<int> replay, initial(0);
    for (const auto* subject :
         {&plain, static_cast<const Subject<int>*>(&replay), static_cast<const Subject<int>*>(&initial)}) {
        subject->Next(1);
        subject->Next(2);
        const Subscription late = Hear(subject->observable());
        subject->Next(3);
    }
    EXPECT_THAT(TakeHeard(), ElementsAre("3", "1", "2", "3", "0", "1", "2", "3"));

    ReactiveProperty<int> property(0);
    const Observable<int> asked = property.observable();
    property.value(1);
    // Hears the value of this moment, 1, although the stream was taken while it was 0. Setting 1
    // again tells nothing, 2 is told, and Notify tells the 2 once more.
    Subscription changes = Hear(asked);
    property.value(1);
    property.value(2);
    property.Notify();
    changes.End();
    property.value(3);
    EXPECT_THAT(TakeHeard(), ElementsAre("1", "2", "2"));
}

TEST_F(StreamTests, ListenersMayEndThemselvesAndOthers) {
    const Subject<int> subject;
    Subscription second;
    // Refers to both variables instead of copying them, because they are filled in only after this
    // listener is made. Its first call ends second before that one's turn in the same round, so
    // "second" is never heard.
    Subscription first = subject([&](int value) {
        heard.push_back("first " + std::to_string(value));
        second.End();
        first.End();
    });
    second = subject([&](int) { heard.push_back("second"); });
    const Subscription third = subject([&](int) { throw noLuck; });
    const Subscription fourth = subject([&](int) { heard.push_back("fourth"); });
    subject.Next(1);
    subject.Next(2);
    EXPECT_THAT(heard, ElementsAre("first 1", "fourth", "fourth"));
    EXPECT_EQ(complaints.size(), 2u);  // an exception neither ends the listener nor keeps others from hearing
}
