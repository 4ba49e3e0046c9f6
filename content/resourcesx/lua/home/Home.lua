-- What all screens of homes and custom scenes need.
local Goods, Player, Room, Words = require 'part/Goods', require 'part/Player', require 'table/Room', require 'part/Words'

local Home = {
    -- The one type of land that there is.
    GARDEN = 1,
    MODES = { 'Stroll', 'Race' },
    QUALITIES = { 'Common', 'Fine', 'Royal' },
}

function Home.AskForOwn() CS.Gate.Instance:GetHomeBaseInfo(CS.Gate.Instance.PlayerEntityID) end

-- None until it has been bought.
function Home.Own()
    local home = CS.Gate.Instance.m_SelfHome
    return home and home.m_IsAvailable and home or nil
end

function Home.Visit(guid)
    Room.Travel(function() CS.Gate.Instance:EnterHomeLand(guid, Home.GARDEN, CS.ZqChangeSceneExtenType.None, 0, nil) end)
end

-- To play there, or to build.
function Home.EnterScene(scene, owner, builds)
    Room.Travel(function() CS.Gate.Instance:EnterCustomScene(scene, owner, builds) end)
end

function Home.Where(home)
    if home.m_CommunityNumber == 0 then return end
    return ('Community %d, street %d, house %d'):format(home.m_CommunityNumber, home.m_StreetNumber, home.m_HouseIndex + 1)
end

function Home.Stars(quality) return ('★'):rep(math.min(quality, #Home.QUALITIES)) end

function Home.Guardian(scene)
    local row = CS.Config_CustomUnit.GetData(scene.FinalUnitId)
    return row and (Home.QUALITIES[scene.FinalUnitQlty] or '') .. ' ' .. row.Name or 'No guardian'
end

-- What units drawn by chance have brought.
function Home.Drawn(gains)
    local names = {}
    for _, gain in ipairs(gains) do
        local row = CS.Config_CustomUnit.GetData(gain.UnitId)
        local name = row and row.Name or 'a unit'
        names[#names + 1] = not gain.AddByChip and '<color=#5ce08a>' .. name .. ' (new)</color>'
            or gain.CommonChipAdd > 0 and gain.CommonChipAdd .. ' common chips' or name .. ' chips'
    end
    return 'Drawn: ' .. table.concat(names, ', ')
end

-- ui/home/card, for a row with a name and a template.
function Home.Card(card, row, note, is_chosen, call)
    card:Find('Figure', CS.Figurine):Show(row.Template)
    card:Write('Name', row.Name)
    card:Write('Note', note or '')
    card:SetActive('Chosen', is_chosen)
    card:OnClick('', call)
end

-- ui/home/offer: { label, call } and one of gold, things and words. Without an offer it is not seen.
function Home.Offer(part, offer)
    part:SetActive('', offer)
    if not offer then return end
    part:Button('Button', offer[1], offer[2])
    part:SetActive('Price', offer.gold)
    if offer.gold then part:Price('Price', Goods.Gold, offer.gold, Player.Avatar().GambleGold) end
    part:Items('Things', offer.things or {})
    part:Write('Words', offer.words or '')
end

-- ui/home/figures
function Home.Figures(part, home)
    local figures = {
        { 'Level', Words.Short(home.m_HomeUid) }, { 'Prosperity', Words.Short(home.m_Prosperity) }, { 'Charm', Words.Short(home.m_Charm) },
        { 'Worth', Words.ShortGold(home.m_Worth) },
    }
    part:Cells('Figure', figures, function(cell, figure)
        cell:Write('Name', figure[1])
        cell:Write('Value', figure[2])
    end)
end

return Home
