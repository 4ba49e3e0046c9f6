-- What the servers say, for scripts: the events of CS.EntityEventType, by name or as they are. Views use View:Hear, which ends with the view.
local guarded = require 'Guarded'

local Events = {}

-- For each event: the one callback that the game knows, and the listeners behind it.
local channels = {}

local function tell(channel, entity, args)
    local values, count = {}, #args
    for i = 1, count do values[i] = args[i - 1] end
    -- What concerns the player alone also comes in the name of other avatars. What is about any of them comes in nobody's.
    if entity and not entity.IsPlayer then return end
    for _, listener in ipairs(channel.listeners) do
        if listener.call then guarded(listener.call, table.unpack(values, 1, count)) end
    end
end

-- Lists are replaced, never changed: an event under way walks the one that it began with.
local function without(listeners, unwanted)
    local rest = {}
    for _, listener in ipairs(listeners) do
        if listener ~= unwanted then rest[#rest + 1] = listener end
    end
    return rest
end

function Events.Hear(event, call)
    if type(event) == 'string' then event = CS.EntityEventType[event] end
    local channel = channels[event]
    if not channel then
        channel = { listeners = {} }
        channel.callback = function(entity, args) tell(channel, entity, args) end
        channels[event] = channel
        -- AddCall would replace the game's own callback.
        CS.EntityDeal.Instance:AddMoreCall(event, channel.callback)
    end
    local listener = { event = event, call = call }
    channel.listeners = without(channel.listeners)
    table.insert(channel.listeners, listener)
    return listener
end

function Events.Stop(listener)
    local channel = listener.call and channels[listener.event]
    listener.call = nil
    if not channel then return end
    channel.listeners = without(channel.listeners, listener)
    if #channel.listeners > 0 then return end
    channels[listener.event] = nil
    CS.EntityDeal.Instance:RemoveMoreCall(listener.event, channel.callback)
end

function Events.StopAll()
    for event, channel in pairs(channels) do CS.EntityDeal.Instance:RemoveMoreCall(event, channel.callback) end
    channels = {}
end

return Events
