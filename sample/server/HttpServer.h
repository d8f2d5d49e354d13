// Gives out the files below one folder and takes the error reports of the clients.
#pragma once

#include "Faults.h"
#include "Stream.h"

#include <list>
#include <poll.h>
#include <vector>

namespace server {

class HttpServer {
public:
    HttpServer(std::uint16_t port, std::string folder)
        : listener_(port)
        , folder_(std::move(folder))
    {
    }

    std::uint16_t port() const { return listener_.port(); }
    std::string address() const { return "http://127.0.0.1:" + std::to_string(port()) + "/"; }
    const std::string& folder() const { return folder_; }
    void watch(std::vector<pollfd>& handles) const;
    void serve();

    Faults faults;
    std::vector<std::string> served; // paths, in order
    std::vector<std::string> reports; // bodies of the error-log posts

private:
    struct Request {
        std::string method;
        std::string path; // without the leading slash
        std::string body;
    };

    void serve(Stream& client);
    void answer(Stream& client, const Request& request);
    std::string respond(const Request& request);

    Listener listener_;
    std::string folder_;
    std::list<Stream> clients_;
};

}
