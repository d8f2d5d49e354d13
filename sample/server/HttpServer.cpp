/*
 * Answers HTTP requests from a poll loop, one per connection: it takes in error reports and hands
 * out files from a folder. watch names the sockets to wait for, then serve accepts, reads, answers
 * and flushes. A request stays in its stream's buffer until it is complete. Faults set for a path
 * can replace or spoil the answer.
 */
#include "HttpServer.h"

#include <algorithm>
#include <cctype>
#include <filesystem>
#include <fstream>
#include <optional>
#include <sstream>

namespace server {
namespace {

constexpr std::size_t kMostBody = 1 << 16;
constexpr std::string_view kErrorLog = "skyloom/qa_error_log.php";

std::string response(int status, const std::string& body = {})
{
    std::ostringstream out;
    out << "HTTP/1.1 " << status << (status == 200 ? " OK" : " Refused") << "\r\nContent-Length: " << body.size()
        << "\r\nConnection: close\r\n\r\n"
        << body;
    return out.str();
}

// Header names ignore case, hence the lowered copy. The leading line break ties the match to the
// start of a line, so X-Content-Length isn't taken for it. A missing header counts as 0.
std::size_t bodyLength(std::string head)
{
    std::transform(
        head.begin(), head.end(), head.begin(), [](unsigned char c) { return static_cast<char>(std::tolower(c)); });
    constexpr std::string_view name = "\r\ncontent-length:";
    const std::size_t at = head.find(name);
    return at == std::string::npos ? 0 : std::strtoul(head.c_str() + at + name.size(), nullptr, 10);
}

// A path that leaves the folder names no file.
std::optional<std::string> fileContent(const std::filesystem::path& folder, const std::string& path)
{
    // Normalised first, so that a/../../b becomes ../b and its leading .. shows. An empty file
    // yields an empty string, which still counts as found.
    const std::filesystem::path name = std::filesystem::path(path).lexically_normal();
    if (path.empty() || name.is_absolute() || *name.begin() == ".." || !is_regular_file(folder / name))
        return std::nullopt;
    std::ostringstream content;
    content << std::ifstream(folder / name, std::ios::binary).rdbuf();
    return content.str();
}

}

void HttpServer::watch(std::vector<pollfd>& handles) const
{
    handles.push_back({listener_.handle(), POLLIN, 0});
    for (const Stream& client : clients_) {
        // POLLOUT only while something waits to be sent; otherwise poll would return at once for
        // each writable socket.
        const short events = client.out.empty() ? POLLIN : POLLIN | POLLOUT;
        handles.push_back({client.handle(), events, 0});
    }
}

void HttpServer::serve()
{
    while (auto socket = listener_.accept())
        clients_.emplace_back(std::move(*socket));
    for (Stream& client : clients_) {
        serve(client);
        client.flush();
    }
    clients_.remove_if([](const Stream& client) { return !client.isOpen(); });
}

void HttpServer::serve(Stream& client)
{
    client.receive();
    const std::size_t end = client.in.find("\r\n\r\n");
    if (end == std::string::npos)
        return;
    const std::string head = client.in.substr(0, end);
    const std::size_t length = bodyLength(head);
    // Tested before waiting for the body, so an oversized request is refused on its head alone.
    if (length > kMostBody) {
        client.out += response(413);
        return client.closeWhenSent();
    }
    // The 4 is the blank line: a head of 60 bytes and a body of 10 need 74.
    if (client.in.size() < end + 4 + length)
        return;
    Request request;
    std::istringstream(head) >> request.method >> request.path;
    // Erases one character or none: /a.txt becomes a.txt, relative to the folder.
    request.path.erase(0, request.path.starts_with('/'));
    request.body = client.in.substr(end + 4, length);
    client.in.clear();
    answer(client, request);
}

void HttpServer::answer(Stream& client, const Request& request)
{
    const Fault fault = faults.takeForPath(request.path);
    // A hang-up isn't entered in served.
    if (fault.kind == Fault::HangUp)
        return client.close();
    served.push_back(request.path);
    const std::size_t begin = client.out.size();
    // Refuse skips respond, so a report sent then isn't kept.
    client.out += fault.kind == Fault::Refuse ? response(fault.value) : respond(request);
    if (fault.kind != Fault::Silence)
        client.closeWhenSent();
    spoil(client, begin, fault);
}

std::string HttpServer::respond(const Request& request)
{
    if (request.method == "POST" && request.path == kErrorLog) {
        reports.push_back(request.body);
        return response(200, "ok");
    }
    const auto content = request.method == "GET" ? fileContent(folder_, request.path) : std::nullopt;
    return content ? response(200, *content) : response(404);
}

}
