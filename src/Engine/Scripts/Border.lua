-- The scripts' side of the border to native code. Native functions never raise errors themselves: they answer FAILED and a message, and
-- the error is raised here, in the caller's name.
local native, FAILED = ...
local error, type, tostring, pairs, rawset, raw_load, raw_ipairs = error, type, tostring, pairs, rawset, load, ipairs

local function single(call)
    return function(...)
        local result, problem = call(...)
        if result == FAILED then error(problem, 2) end
        return result
    end
end

local function pass(first, second, ...)
    if first == FAILED then error(second, 2) end
    return first, second, ...
end

local function several(call)
    return function(...) return pass(call(...)) end
end

for name, call in pairs(native) do native[name] = several(call) end

-- What native code answers when asked for a member.
local METHOD, WIDE_METHOD, PROPERTY, CONSTANT = 1, 2, 3, 4

local OPERATORS = {
    __add = "op_Addition", __sub = "op_Subtraction", __mul = "op_Multiply", __div = "op_Division", __mod = "op_Modulus",
    __lt = "op_LessThan", __le = "op_LessThanOrEqual",
}

-- The metatable for the objects of one class, or for the class itself. Members are looked up in native code once, at their first use.
local function new_shape(name, find, free, sort)
    local methods, getters, setters = {}, {}, {}
    local shape = { __name = name, __metatable = false, __gc = free, __tostring = native.text }

    local function learn(key)
        local kind, first, second = find(key)
        if kind == METHOD then
            methods[key] = single(first)
        elseif kind == WIDE_METHOD then
            methods[key] = several(first)
        elseif kind == CONSTANT then
            methods[key] = first
        elseif kind == PROPERTY then
            getters[key], setters[key] = first or false, second or false
        else
            methods[key] = false
        end
        return kind ~= nil
    end

    local function method(key)
        local known = methods[key]
        if known == nil then
            learn(key)
            known = methods[key]
        end
        return known
    end

    local function index(object, key)
        local known = methods[key]
        if known then return known end
        local get = getters[key]
        if get then
            local result, problem = get(object)
            if result == FAILED then error(problem, 2) end
            return result
        end
        if type(key) == "string" and known == nil and get == nil and learn(key) then return index(object, key) end
        if get == false then error(name .. "." .. key .. " can only be set", 2) end
        local item = method("get_Item")
        if item then return item(object, key) end
        error(name .. " has no member " .. tostring(key), 2)
    end

    local function assign(object, key, value)
        local set = setters[key]
        if set then
            local result, problem = set(object, value)
            if result == FAILED then error(problem, 2) end
            return
        end
        if type(key) == "string" and set == nil and methods[key] == nil and learn(key) then return assign(object, key, value) end
        if set == false or methods[key] then error(name .. "." .. tostring(key) .. " cannot be set", 2) end
        local item = method("set_Item")
        if item then return item(object, key, value) end
        error(name .. " has no member " .. tostring(key), 2)
    end

    shape.__index, shape.__newindex = index, assign

    function shape.__len(object)
        local count = getters["#"]
        if count == nil then
            learn("#")
            count = getters["#"]
        end
        if not count then error(name .. " has no length", 2) end
        return (count(object))
    end

    function shape.__pairs(object)
        if sort == "list" then
            local count, at = #object, -1
            return function()
                at = at + 1
                if at < count then return at, object[at] end
            end
        end
        return native.step, native.walk(object)
    end

    function shape.__call(object, ...)
        if sort == "class" then
            local create = method(".ctor")
            if not create then error(name .. " cannot be made by scripts", 2) end
            return create(...)
        end
        local invoke = method("Invoke")
        if not invoke then error(name .. " cannot be called", 2) end
        return invoke(object, ...)
    end

    for event, operator in pairs(OPERATORS) do
        shape[event] = function(a, b)
            local operate = method(operator)
            if not operate then error(name .. " has no such arithmetic", 2) end
            return operate(a, b)
        end
    end

    function shape.__unm(value)
        local negate = method("op_UnaryNegation")
        if not negate then error(name .. " has no such arithmetic", 2) end
        return negate(value)
    end

    if sort == "value" then shape.__eq = native.same end
    return shape
end

-- The guard against endless loops must know which coroutine runs. It has only an address, so the coroutine is kept here meanwhile.

local resume, create, running = coroutine.resume, coroutine.create, coroutine.running
local kept

local function switch(routine)
    native.switch(routine)
    kept = routine
end

local function back(caller, ...)
    switch(caller)
    return ...
end

function coroutine.resume(routine, ...)
    if type(routine) ~= "thread" then return resume(routine) end
    local caller = running()
    switch(routine)
    return back(caller, resume(routine, ...))
end

local function unwrap(done, ...)
    if not done then error((...), 2) end
    return ...
end

function coroutine.wrap(body)
    local routine = create(body)
    return function(...) return unwrap(coroutine.resume(routine, ...)) end
end

-- What scripts see.

CS = setmetatable({}, {
    __index = function(classes, name)
        local class = native.class(name)
        if class == nil then error("scripts know no class " .. tostring(name), 2) end
        rawset(classes, name, class)
        return class
    end,
})

exists, print = native.exists, native.print

-- Native lists count from 0; this walks all of their items.
function ipairs(list)
    if type(list) == "userdata" then return pairs(list) end
    return raw_ipairs(list)
end

-- No way to files, processes or compiled chunks.
function load(chunk, name, _, ...) return raw_load(chunk, name, "t", ...) end

os = { time = os.time, date = os.date, clock = os.clock, difftime = os.difftime }
debug = { traceback = debug.traceback }
io, dofile, loadfile, string.dump = nil, nil, nil, nil
for _, name in raw_ipairs { "io", "os", "debug" } do package.loaded[name] = _G[name] end

local function find_script(name)
    local source = native.load(name)
    if source == nil then return "no script '" .. name .. "'" end
    local chunk, problem = raw_load(source, "@" .. name, "t")
    if not chunk then error(problem, 0) end
    return chunk, name
end

local loaded, preload, find_preloaded = package.loaded, package.preload, package.searchers[1]
for name in pairs(package) do package[name] = nil end
package.loaded, package.preload, package.searchers = loaded, preload, { find_preloaded, find_script }

-- Built-in modules.

local function limited(name, served)
    return setmetatable(served, { __index = function(_, key) error(name .. "." .. tostring(key) .. " is not available here", 2) end })
end

local libraries = {}

function libraries.rapidjson()
    local ARRAY, OBJECT = native.json_marks()
    local function mark(kind)
        return function(value) return setmetatable(value or {}, kind) end
    end
    local function no_files() error("scripts have no way to files", 2) end
    return {
        _NAME = "rapidjson", null = native.json_null(), array = mark(ARRAY), object = mark(OBJECT),
        decode = native.json_decode, load = no_files, dump = no_files,
        encode = function(value, options)
            options = options or {}
            return native.json_encode(value, options.pretty, options.sort_keys, options.empty_table_as_array)
        end,
    }
end

function libraries.lpeg()
    return limited("lpeg", { version = "1.1.0", type = function() return nil end })
end

function libraries.pb()
    return limited("pb", {
        tohex = function(bytes) return (bytes:gsub(".", function(byte) return ("%02X "):format(byte:byte()) end):gsub(" $", "")) end,
        fromhex = function(text) return (text:gsub("%s", ""):gsub("%x%x", function(pair) return string.char(tonumber(pair, 16)) end)) end,
    })
end

function libraries.ffi()
    return limited("ffi", { os = "Other", arch = "unknown" })
end

-- What native code calls.
return new_shape,
    function(path)
        local at = _G
        for name in path:gmatch("[^.]+") do
            if type(at) ~= "table" then return nil end
            at = at[name]
        end
        return at
    end,
    function(object, name, ...)
        local member = object[name]
        if member == nil then error("no such function " .. name, 0) end
        return member(object, ...)
    end,
    function(object, key) return object[key] end,
    function(name)
        if not libraries[name] then error("no built-in module " .. name, 0) end
        preload[name] = libraries[name]
    end
