-- What the profile lets a player do with his account. The answers are heard in feature/Shop.lua.
local Player, Popup = require 'part/Player', require 'part/Popup'

local Identity = {}

local wish

-- After a refusal it asks again, with the name that was typed and what is wrong with it.
function Identity.Rename(problem)
    local question = { title = 'Change name', message = 'What do you want to be called?', hint = 'Your new name', button = 'CHANGE', limit = 16 }
    question.text, question.problem = problem and wish, problem
    Popup.Text(question, function(name)
        wish = name
        Player.Avatar():OnChangeRoleInfo(name, Player.Avatar().HeroId)
    end)
end

function Identity.Migrate()
    local phone_question = {
        title = 'Move wealth', message = 'Wealth moves between this account and the one of a phone number.', hint = 'Phone number', button = 'NEXT', limit = 20,
    }
    Popup.Text(phone_question, function(phone)
        local code_question = {
            title = 'Move wealth', message = 'This cannot be undone. The code of an SMS confirms it.', hint = 'SMS code', button = 'MOVE', is_secret = true,
        }
        Popup.Text(code_question, function(code) Player.Avatar():OnAccountWealthMigrate(phone, code) end)
    end)
end

return Identity
