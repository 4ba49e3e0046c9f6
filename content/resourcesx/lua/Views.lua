-- The views that scripts open. A feature adds the ids of its own.
local Views = {
    Lobby = 1031,
    Settings = 3031,
    Prompt = 10031,
    Profile = 39031,
    Shop = 43031,
    Tip = 21031,
    Waiting = 41031,
    Login = 64031,
}

function Views.Open(id, ...)
    CS.NylUiMgr.Instance:Show(id, ...)
end

return Views
