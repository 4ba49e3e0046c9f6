-- What every view can do. A view's own script adds what is special about it:
--   OnInit()     its object has been made, and is not seen yet
--   OnShow(...)  it appears, with what the request brought along
--   OnHide()     it disappears, or is covered
local View = {}
View.__index = View

local GROW_SECONDS, FADE_SECONDS = 0.2, 0.14
local DOUBLE_CLICK_SECONDS = 0.45

function View.New(script, id, root)
    return setmetatable({ id = id, root = root, listeners = {} }, {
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

function View:Show(is_asked_for, ...)
    self.shown_at = Time.Now
    if is_asked_for then self:Appear() end
    self:OnShow(...)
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
    self.listeners = {}
end

function View:Close()
    CS.NylUiMgr.Instance:Hide(self.id)
end

-- A dialog that asks nothing closes by its button, and by a click beside it.
function View:CanBeClosed()
    self:OnClick('Panel/Close', self.Close)
    CS.NylEventListener.Get(self:Find('mask')).onClick = function()
        -- The second half of the double click that has opened it lands here too.
        if Time.Now - self.shown_at > DOUBLE_CLICK_SECONDS then self:Close() end
    end
end

-- The object at a path below the view, or a component on it.
function View:Find(path, class)
    local found = self.root:Find(path)
    if not found then error(self.root.Name .. ' has no ' .. path, 2) end
    return class and found.Object:GetComponent(class) or found
end

function View:Write(path, text)
    self:Find(path, CS.Text).Content = tostring(text)
end

function View:SetActive(path, is_active)
    self:Find(path).Object.IsActive = is_active
end

-- Calls back when the button at the path is clicked.
function View:OnClick(path, call)
    self:Find(path, CS.Button).Clicked:Add(function() call(self) end)
end

-- Calls back when the game announces an event, for as long as the view is loaded.
function View:Listen(event, call)
    local listener = { event = event, call = function(...) call(self, ...) end }
    self.listeners[#self.listeners + 1] = listener
    CS.NylEventTrigger.AddListener(event, listener.call)
end

return View
