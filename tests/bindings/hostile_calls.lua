-- Calls every member of a bound class with arguments of the right types but of any value: nil, destroyed objects, numbers
-- out of range. Errors are fine; only a crash is a failure. The test provides `note` and `isA`.

local classes = {} -- the metatables of the bound classes, by name
local keys = {} -- their ScriptClass objects
for key, entry in pairs(debug.getregistry()) do
    if type(entry) == 'table' and rawget(entry, 'methods') then
        classes[entry.__name], keys[entry.__name] = entry, key
    end
end

local function sortedKeys(map)
    local sorted = {}
    for key in pairs(map) do sorted[#sorted + 1] = key end
    table.sort(sorted)
    return sorted
end

local objects = {} -- whatever a call has given so far
local function keep(value)
    if type(value) == 'userdata' and #objects < 400 then
        objects[#objects + 1] = value
    elseif type(value) == 'table' then
        for i = 1, math.min(#value, 3) do keep(value[i]) end
    end
end

local Nil = {}
local values = {
    ['whole number'] = {0, 0, 1, 1, 2, 3, 4, 7, -1, -2, 33, 1001, 120001},
    number = {0, 0.5, 1, -1, 90, 1e30, math.huge, 0 / 0},
    FP = {0, 1, -1, 50, 0x7fffffff},
    string = {Nil, 'x', 'AttachPoint', 'Transform', 'Image', 'PB_Formula', '{}', '{0', '\xff'},
    boolean = {true, false},
    table = {Nil, {}, {1, 2}, {'x'}, {key = 'x'}},
    ['function'] = {Nil, function() end},
}
values.value = values.table
local kinds = sortedKeys(values)

local function pick(list)
    local value = list[math.random(#list)]
    if value ~= Nil then return value end
end

--- A value for a parameter, by the name that error messages give its type.
local function candidate(kind)
    if values[kind] then return pick(values[kind]) end
    local suiting = {Nil}
    for _, object in ipairs(objects) do
        if not keys[kind] or isA(object, keys[kind]) then suiting[#suiting + 1] = object end
    end
    return pick(suiting)
end

--- Calls a function with `self` and then, parameter by parameter, with what its error messages ask for.
local function call(name, f, self)
    local unknown, first = coroutine.create(print), self and 2 or 1
    local arguments, count = {self}, 12
    for i = first, count do arguments[i] = unknown end
    for _ = 1, 30 do
        note(name, table.unpack(arguments, 1, count))
        local ok, result = pcall(f, table.unpack(arguments, 1, count))
        if ok then return keep(result) end
        local place, kind = tostring(result):match('#(%d+) .*%((.-) expected')
        if place and tonumber(place) >= first then
            arguments[tonumber(place)] = candidate(kind)
        elseif tostring(result):find('no form') then
            count = first - 1 + math.random(0, 4)
            for i = first, count do arguments[i] = candidate(kinds[math.random(#kinds + 4)] or 'any') end
        else
            return
        end
    end
end

--- One living and one destroyed object of every component class, a view of every kind, and the managers.
local function gather(guids)
    local seen = {}
    local function keepOne(object)
        local class = object and debug.getmetatable(object)
        if class and not seen[class] then keep(object) end
        if class then seen[class] = true end
    end
    for _, guid in ipairs(guids) do
        local view = MonoMoveableManager.Instance:GetMonoMoveable(guid)
        keepOne(view)
        keepOne(view.LogicSelf)
        for _, type in ipairs {'Animator', 'MeshRenderer', 'StationBindPoint'} do
            keepOne(view.sceneObject:GetComponentInChildren(type, true))
        end
    end
    for _, name in ipairs(sortedKeys(classes)) do
        local class = classes[name]
        if class.classGetters.Instance then
            keepOne(_G[name].Instance)
        elseif class.getters.enabled then
            local ok, component = pcall(function() return SceneObject.Create(name):AddComponent(name) end)
            keepOne(ok and component or nil)
        else
            keepOne(select(2, xpcall(_G[name], function() end)))
        end
    end
    for _, destroyed in ipairs {false, true} do
        local object = SceneObject.Create('plain')
        keep {object, object.transform, object:AddComponent('Image')}
        keep(object.transform)
        if destroyed then object:Destroy() end
    end
    keep {Vector2(3, 4), Vector3(1, 0, 1), Vector3(0 / 0, 1e30, 0)}
    keep(DataManager.Instance:GetAll('PB_Formula'))
end

--- A function that calls the members of a class in a random order; nil when there is nothing to call.
local function callsOf(name, seed)
    local class = classes[name]
    local selves = {}
    for _, object in ipairs(objects) do
        if debug.getmetatable(object) == class then selves[#selves + 1] = object end
    end

    local calls = {}
    for _, group in ipairs {'getters', 'methods', 'setters', 'functions', 'classGetters', 'classSetters'} do
        local isStatic = group == 'functions' or group:find('^class')
        for _, member in ipairs(sortedKeys(class[group])) do
            if isStatic or #selves > 0 then
                calls[#calls + 1] = function()
                    call(name .. '.' .. member, class[group][member], not isStatic and pick(selves) or nil)
                end
            end
        end
    end

    if #calls == 0 then return end
    return function()
        math.randomseed(seed)
        for _ = 1, math.min(#calls * 4, 300) do pick(calls)() end
    end
end

return function(seed, guids, skipped)
    gather(guids)
    for i = 1, #guids, #guids // 3 do table.insert(values['whole number'], guids[i]) end
    -- It would turn all later calls into errors.
    for _, class in pairs(classes) do class.methods.Destroy = nil end

    local all = {}
    for _, name in ipairs(sortedKeys(classes)) do
        if not (' ' .. skipped .. ' '):find(' ' .. name .. ' ') then
            all[#all + 1] = callsOf(name, seed)
        end
    end
    return all
end
