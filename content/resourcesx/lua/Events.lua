-- What the servers say, for scripts: the events of CS.EntityEventType, by name or as they are. Views use View:Hear, which ends with the view.
local guarded = require 'Guarded'

local Events = {}

-- What has no event: messages of the servers that only change the models, and the views. It brings nothing along.
local SIGNALS = {
    ContactsChange = CS.FriendManager.Changed, ActivityChange = CS.ActivityInfo.Changed, HomeChange = CS.HomeInfo.Changed,
    TasksNamed = CS.Avatar.TasksNamed, OffersNamed = CS.Avatar.OffersNamed, ViewShown = CS.NylUiMgr.Shown,
}

-- For each event: the one callback that the game knows, and the listeners behind it.
local channels = {}

-- Those of the game's own events: { event, callback }.
local listened = {}

local function tell(channel, entity, args)
    local values, count = {}, args and #args or 0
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

local function open(event)
    local channel = { listeners = {} }
    channel.callback = function(entity, args) tell(channel, entity, args) end
    channels[event] = channel
    -- AddCall would replace the game's own callback.
    if SIGNALS[event] then SIGNALS[event]:Add(channel.callback) else CS.EntityDeal.Instance:AddMoreCall(event, channel.callback) end
    return channel
end

local function close(event)
    local callback = channels[event].callback
    if SIGNALS[event] then SIGNALS[event]:Remove(callback) else CS.EntityDeal.Instance:RemoveMoreCall(event, callback) end
    channels[event] = nil
end

function Events.Hear(event, call)
    if type(event) == 'string' and not SIGNALS[event] then event = CS.EntityEventType[event] end
    local channel = channels[event] or open(event)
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
    if #channel.listeners == 0 then close(listener.event) end
end

-- The game's own events, the numbers of CS.EventTriggerType. Views use View:Listen. The arguments come as a list.
function Events.Listen(event, call)
    listened[#listened + 1] = { event, call }
    CS.NylEventTrigger.AddListener(event, call)
end

function Events.StopAll()
    for event in pairs(channels) do close(event) end
    for _, listener in ipairs(listened) do CS.NylEventTrigger.RemoveEvent(table.unpack(listener)) end
end

return Events
