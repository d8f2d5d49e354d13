-- Rows of the game's tables, from the data archive.
local tables = {}

local files = {}

local function contents(file)
    files[file] = files[file] or Utils:share():getFileContents(file) or ""
    return files[file]
end

local function attributes(text)
    local found = {}
    for name, value in text:gmatch('([%w_]+)="([^"]*)"') do
        found[name] = tonumber(value) or value
    end
    return found
end

-- The first element whose attribute has this value; empty when there is none.
function tables.row(file, name, value)
    local text = contents(file)
    local place = text:find((' %s="%s"'):format(name, value), 1, true)
    if not place then
        return {}
    end
    local line = text:sub(math.max(1, place - 2000), (text:find(">", place, true)))
    return attributes(line:match("<[^<]*$"))
end

-- A map file: its attributes, and the enemies of each wave.
function tables.map(file)
    local text = contents(file)
    local map = attributes(text:match("<Map([^>]*)>") or "")
    map.waves = {}
    for stage in text:gmatch("<Stage.-</Stage>") do
        local wave = {}
        for enemy in stage:gmatch("<Enemy ([^>]*)>") do
            wave[#wave + 1] = attributes(enemy)
        end
        map.waves[#map.waves + 1] = wave
    end
    return map
end

return tables
