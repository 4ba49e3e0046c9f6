-- Hands each view to its script: "SettingsView" is led by view/SettingsView.lua. What all views have is in View.lua.
UIMgr = {}
UIMgr.__index = UIMgr

function UIMgr.New()
    return setmetatable({ views = {} }, UIMgr)
end

function UIMgr:Init() end

function UIMgr:OnInit(id, root)
    local view = require('View').New(require('view/' .. root.Name), id, root)
    self.views[id] = view
    view:OnInit()
end

function UIMgr:OnShow(id, from, ...)
    local view = self.views[id]
    if view then view:Show(id == from, ...) end
end

function UIMgr:OnHide(id)
    local view = self.views[id]
    if view then view:Hide() end
end

function UIMgr:UnloadFree(id)
    local view = self.views[id]
    self.views[id] = nil
    if view then view:Unload() end
end

function UIMgr:OnDestroy()
    for id in pairs(self.views) do self:UnloadFree(id) end
end

function UIMgr:CallLuaFunc(id, name, ...)
    local view = self.views[id]
    if view and view[name] then view[name](view, ...) end
end

UIMgr.CallLuaFuncFloat = UIMgr.CallLuaFunc
