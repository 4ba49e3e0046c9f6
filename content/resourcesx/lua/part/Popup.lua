-- The small dialogs that every feature needs.
local Goods, Items, Soon = require 'part/Goods', require 'part/Items', require 'Soon'
local Views, Words = require 'Views', require 'part/Words'

local Popup = {}

local REWARDS, ASK_TEXT, ASK_AMOUNT = 205031, 206031, 207031
local NEWS_SECONDS, NEWS_LINES = 1.5, 3

local news, news_time = {}, 0
local tip, things_given, title_given = nil, {}, nil

local show_tip = Soon(function() Views.Open(Views.Tip, tip) end)

local show_rewards = Soon(function()
    local things = things_given
    things_given = {}
    Views.Open(REWARDS, things, title_given)
end)

function Popup.Tip(text)
    tip = text
    show_tip()
end

-- Tells why, if the servers have refused, and answers whether they have.
function Popup.Refused(ret)
    if ret > 0 then
        CS.Requests.Refuse()
        Popup.Tip(Words.Refusal(ret))
    end
    return ret > 0
end

-- A tip that the player has not asked for. One catch can bring several: they stand one below the other, so that none is lost.
function Popup.News(text)
    if Time.Now - news_time > NEWS_SECONDS then news = {} end
    if #news == NEWS_LINES then table.remove(news, 1) end
    news[#news + 1], news_time = text, Time.Now
    Popup.Tip(table.concat(news, '\n'))
end

-- Asks before what cannot be undone: Popup.Sure('Leave guild', 'Do you really want to leave?', 'LEAVE', leave). The other button may say something
-- else than CANCEL.
function Popup.Sure(title, message, button, call, other_button)
    Views.Open(Views.Prompt, title, message, button, other_button or 'CANCEL', call)
end

-- Tells the player what he lacks to pay so much of a thing, money mostly, and answers whether he lacks it.
function Popup.Lacks(id, amount)
    local owned = Items.Owned(id)
    if owned < amount then Popup.Tip(('This costs %s, and you have %s.'):format(Goods.Sum(id, amount), Goods.Amount(id, owned))) end
    return owned < amount
end

-- Asks before something is paid for: Popup.Buy({ thing = 'a home', price = 500 }, buy) asks "Buy a home for 500 gold?", unless the player lacks that.
-- "currency" may name another thing than gold, and "verb" take the place of "Buy". With an "item" and the "most" that there are of it, it asks how many
-- he wants at this price each, and calls back with that.
function Popup.Buy(offer, call)
    local currency, price, verb = offer.currency or Goods.Gold, offer.price, offer.verb or 'Buy'
    if Popup.Lacks(currency, price) then return end
    local most = math.min(offer.most or 1, Items.Owned(currency) // math.max(1, price))
    if most > 1 then
        return Popup.Amount({ title = verb, item = offer.item, most = most, price = price, currency = currency, button = verb:upper() }, call)
    end
    Popup.Sure(verb, ('%s %s for %s?'):format(verb, offer.thing, Goods.Sum(currency, price)), verb:upper(), function() call(1) end)
end

-- Tells what the game cannot go on without. Until it is answered, no other question takes its place.
function Popup.Insist(title, message, button, call)
    -- The player is on his way to the login already.
    if CS.NylUiMgr.Instance.LockNode then return end
    Popup.insisted = table.pack(title, message, button, nil, call)
    Views.Open(Views.Prompt)
end

-- Shows things that were given, as { { id, amount }, ... }. What comes while it is open is added.
function Popup.Rewards(things, title)
    if #things == 0 then return end
    table.move(things, 1, #things, #things_given + 1, things_given)
    title_given = title
    show_rewards()
end

-- Asks for a line and calls back with it. Of { title, message, button, text, hint, limit, is_secret, may_be_empty, check, problem } all may be left out;
-- check(answer) returns what is wrong with an answer.
function Popup.Text(question, call)
    Views.Open(ASK_TEXT, question, call)
end

-- The same for a whole number, from question.least (1) to question.most.
function Popup.Number(question, call)
    Views.Open(ASK_TEXT, setmetatable({ is_number = true }, { __index = question }), call)
end

-- Asks how many of a thing: { title, item, most } and, if wanted, { least, value, message, button }. With { price, currency } it shows what they come to.
function Popup.Amount(question, call)
    Views.Open(ASK_AMOUNT, question, call)
end

return Popup
