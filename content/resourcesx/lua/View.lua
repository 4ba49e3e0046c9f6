-- What every view can do, on top of what it can as a part (part/Part.lua). A view's own script adds what is special about it:
--   OnInit()     its object has been made, and is not seen yet
--   OnShow(...)  it appears, with what the request brought along
--   OnHide()     it disappears, or is covered
--   Fetch()      asks the servers for what it shows and no push is promised to bring. It is called when the view is shown, and again after each
--                press that was answered, in whichever view. Its "page" may have one, too
local Events, Part, Press = require 'Events', require 'part/Part', require 'Press'
local Soon, Window = require 'Soon', require 'part/Window'

local View = setmetatable({}, Part)

local GROW_SECONDS, FADE_SECONDS = 0.2, 0.14

function View.New(script, id, root)
    local view = Part.New(root)
    view.id, view.listeners, view.heard, view.timers = id, {}, {}, {}
    return setmetatable(view, {
        __index = function(_, key)
            local own = script[key]
            if own == nil then return View[key] end
            return own
        end,
    })
end

function View:OnInit() end

function View:OnShow() end

function View:OnHide() end

-- The views that are shown, how often one has been, and when a window or dialog has last come or gone.
local shown, turn, changed_at = {}, 0, 0

-- Whether what the player sees has just changed, so that his click or key was meant for what was there before.
local function has_just_changed()
    return Time.Now < changed_at + CS.PointerSystem.QuickSeconds
end

-- Has a view and its page fetch what they show, once a frame.
local function renew(view)
    if view.renewed_at == Time.Frame and view.renewed_page == view.page then return end
    view.renewed_at, view.renewed_page = Time.Frame, view.page
    if view.Fetch then view:Fetch() end
    if view.page and view.page.Fetch then view.page:Fetch() end
end

function Press.answered()
    for view in pairs(shown) do renew(view) end
end

function View:Renew()
    Press.Fetch(function()
        if shown[self] then renew(self) end
    end)
end

-- Asks the servers for something, and calls back when they have dealt with it, as Press.Ask does. A view that has gone meanwhile is not called any more.
function View:Request(call, answered)
    return Press.Ask(call, function(...)
        if exists(self.root) then answered(...) end
    end)
end

function View:Show(is_asked_for, ...)
    turn = turn + 1
    self.turn, self.is_shown, shown[self] = turn, true, true
    if self.root:Find('mask') then changed_at = Time.Now end
    self:StopTimers()
    -- In front of the others of its layer, which may have been loaded later.
    self.root:SetAsLast()
    if is_asked_for then self:Appear() end
    self:OnShow(...)
    self:Renew()
    Window.ShowRibbons(shown)
end

function View:Hide()
    self.is_shown, shown[self] = false, nil
    if self.root:Find('mask') then changed_at = Time.Now end
    self:StopTimers()
    self:OnHide()
    Window.ShowRibbons(shown)
end

-- A dialog grows out of the middle; everything else fades in.
function View:Appear()
    local panel = self.root:Find('Panel')
    if panel then
        panel:KillTweens()
        panel.LocalScale = CS.Vector3.One * 0.86
        panel:ScaleTo(1, GROW_SECONDS):Ease(CS.Ease.OutBack)
    end
    local group = self.root.Object:GetComponent(CS.Group)
    group:KillTweens()
    group.Alpha = 0.2
    group:FadeTo(1, FADE_SECONDS)
end

function View:Unload()
    for _, listener in ipairs(self.listeners) do
        CS.NylEventTrigger.RemoveEvent(listener.event, listener.call)
    end
    for _, listener in ipairs(self.heard) do Events.Stop(listener) end
    self.listeners, self.heard, self.is_shown, shown[self] = {}, {}, false, nil
    self:StopTimers()
end

function View:Close()
    CS.NylUiMgr.Instance:Hide(self.id)
end

-- A dialog that asks nothing closes by its button, and by a click beside it.
function View:CanBeClosed()
    self:OnClick('Panel/Close', self.Close)
    CS.NylEventListener.Get(self:Find('mask')).onClick = function()
        if not has_just_changed() then self:Close() end
    end
end

-- Calls back, with the view, when the button at the path is clicked.
function View:OnClick(path, call)
    Part.OnClick(self, path, call and function() call(self) end)
end

-- Leaves the scene by the button "Leave", or by Escape, unless that was meant for a window that has just closed. The key may do something else.
function View:OnLeave(call, by_key)
    self:OnClick('Leave', call)
    self:OnClick('Leave/ByKey', function()
        if not has_just_changed() then (by_key or call)(self) end
    end)
end

-- The entries of one of the game's lists, from this one on.
local function spread(list, from, count)
    if from < count then return list[from], spread(list, from + 1, count) end
end

-- Calls back with the arguments of an event that the game announces, for as long as the view is loaded.
function View:Listen(event, call)
    local listener = { event = event, call = function(args) call(self, spread(args, 0, #args)) end }
    self.listeners[#self.listeners + 1] = listener
    CS.NylEventTrigger.AddListener(event, listener.call)
end

-- Calls back with the arguments of a server's event, while the view is shown: Hear('MailDelete', function(self, guid) ... end).
function View:Hear(event, call)
    self.heard[#self.heard + 1] = Events.Hear(event, function(...)
        if self.is_shown then call(self, ...) end
    end)
end

-- The same without arguments, and once for all that come together: for what the servers tell entry by entry. It answers with what has "call" follow.
function View:HearTogether(events, call)
    local soon = Soon(function()
        if self.is_shown then call(self) end
    end)
    for _, event in ipairs(events) do self:Hear(event, soon) end
    return soon
end

-- The same as Hear for the methods of a page, while that is the view's "page": HearOn(page, { Event = method }).
function View:HearOn(page, methods)
    for event, method in pairs(methods) do
        self:Hear(event, function(_, ...) if self.page == page then method(page, ...) end end)
    end
end

-- Timers end when the view is hidden or shown anew. Both answer with an id for StopTimer.
function View:After(seconds, call)
    return self:StartTimer(seconds, false, call)
end

function View:Every(seconds, call)
    return self:StartTimer(seconds, true, call)
end

function View:StartTimer(seconds, repeats, call)
    local id
    id = CS.NylGameCore.Instance.TimerMgr:AddTimer(function()
        if not repeats then self.timers[id] = nil end
        call(self)
        return repeats
    end, math.max(seconds, 0.001), seconds, 0)
    self.timers[id] = true
    return id
end

function View:StopTimer(id)
    if not id or not self.timers[id] then return end
    self.timers[id] = nil
    local core = CS.NylGameCore.Instance
    if core then core.TimerMgr:RemoveTimer(id) end
end

function View:StopTimers()
    for id in pairs(self.timers) do self:StopTimer(id) end
end

return View
