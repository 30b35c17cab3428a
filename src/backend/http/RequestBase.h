#pragma once

#include <memory>
#include <string>
#include <type_traits>
#include <utility>
#include <variant>

#include "backend/records/Json.h"
#include "backend/records/StatusSignature.h"
#include "backend/requests/RequestTarget.h"
#include "util/Format.h"

namespace game {

class Contexts;
struct EventsUpdate;

/// A request to the server and, once that has come, its answer.
class RequestBase {
public:
    virtual ~RequestBase() = default;

    CommandAlias Command() const { return _target.command; }
    RequestType Type() const { return _target.type; }
    /// Behind the server's address, or a whole address.
    const std::string& UrlParam() const { return _urlParam; }
    virtual const RecordType& recordType() const = 0;
    virtual const void* data() const = 0;

    /// Whether it has been answered.
    bool Sent = false;
    StatusSignature Status;
    /// What happened to the player meanwhile; null if nothing did.
    std::shared_ptr<EventsUpdate> Events;

    bool isRefused() const { return Status.Status == "error"; }
    /// Reads the answer and lets its events take effect. Throws if it can't be read.
    void OnReceive(std::string_view text, Contexts& contexts);

protected:
    RequestBase(const RequestTarget& target, std::string urlParam) : _target(target), _urlParam(std::move(urlParam)) {}

private:
    virtual bool hasResponse() const = 0;
    virtual void ReadResponse(const boost::json::value& json) = 0;

    void NoteRefusal(Contexts& contexts) const;

    RequestTarget _target;
    std::string _urlParam;
};

/// A request of the tables in backend/requests, with the values for the places in its address.
template <class TRequest>
class Request final : public RequestBase {
    static constexpr bool HasResponse = !std::is_void_v<typename TRequest::Answer>;

public:
    template <class... TValues>
    explicit Request(TRequest data, const TValues&... urlValues)
        : RequestBase(TRequest::target, Format(TRequest::target.path, urlValues...)), Data(std::move(data)) {}

    const RecordType& recordType() const override { return TRequest::type; }
    const void* data() const override { return &Data; }

    TRequest Data;
    std::conditional_t<HasResponse, typename TRequest::Answer, std::monostate> Response{};

private:
    bool hasResponse() const override { return HasResponse; }
    void ReadResponse(const boost::json::value& json) override {
        if constexpr (HasResponse) Response = ReadAnswer<typename TRequest::Answer>(json);
    }
};

}  // namespace game
