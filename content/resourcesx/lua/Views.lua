-- The views that scripts open. A feature adds the ids of its own.
local Press = require 'Press'

local Views = {
    Lobby = 1031,
    Settings = 3031,
    Prompt = 10031,
    Profile = 39031,
    Shop = 43031,
    Tip = 21031,
    Login = 64031,
}

-- Functions among the arguments are what the view's answer leads to.
function Views.Open(id, ...)
    if not CS.Config_UI.HasData(id) then CS.Log.Error(debug.traceback('There is no view ' .. id .. ' in the table UI', 2)) end
    local arguments = table.pack(...)
    for number = 1, arguments.n do
        if type(arguments[number]) == 'function' then arguments[number] = Press.Later(arguments[number]) end
    end
    CS.NylUiMgr.Instance:Show(id, table.unpack(arguments, 1, arguments.n))
end

function Views.IsOpen(id)
    return CS.NylUiMgr.Instance:GetViewActive(id)
end

return Views
