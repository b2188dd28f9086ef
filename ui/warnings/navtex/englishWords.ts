/**
 * Stems of frequent English verbs, adjectives and function words, from the smallest word list of SCOWL (free licence).
 * Words that are only nouns are left out, because they often name ships and places: "BISHOP ROCK".
 */
const STEMS = new Set(
  `
  able absolute accept acceptable access accessible accidental accord account accurate achieve acquire act
  active actual add additional address addresses adequate adjust admit adopt advance advertise affect afford
  afraid afterwards again against age agree aid aim alarm allow almost alone already alter alternate alternative
  although altogether always ambiguous among amongst amuse and angry announce annoy annual anonymous another
  answer anyway anywhere apart apologise apparent appeal appear applies appreciate approach appropriate approve
  arbitrary argue arise arm arrange arrive artificial aside ask asleep associate assume assure ate attach
  attempt attend attract attractive authors automatic average awake award aware away awkward back bad balance
  ban band bars base basic beautiful became because become began begin begun behave behind believe belong
  benefit best bet better beyond bid big bigger biggest bind bit bite bitten bizarre blame blank block blow
  board book boot bore borrow both bottle bought bound box boxes breach break brief bright brings broke brought
  budget buffer build built bulk buries bury bus busy buy calculate came campaign capable card care careful
  carries carry catch catches caught cause cease certain chair change channel charge cheap cheaper cheapest
  check chemical choose chose chosen claim clarify clean clearer clearest close closer closest collapse collect
  combine come command comment commercial common communicate comparable compatible complain complete complex
  complicate compose comprehensive compromise concern concrete confident confirm confuse connect consider
  considerable consist consistent constant construct contain content continue contract contrary contrast
  contribute control convenient conventional convert convince cope copies copy core correct corrupt cost could
  count couple cover crash crashes create credit crisp critical cry cure curious cut cycle damage dare dark date
  deal dealt debate decent decide declare dedicate deduce deep define definite definitive delay delete
  deliberate deliver demand demonstrate depend derive describe design desirable desire desperate despite detail
  detect determine develop devote did die differ different direct dirty disadvantage disagree disappear
  discipline discount discourage discover discuss discusses dislike display distant distinct distinguish
  distribute disturb divide document done double doubt doubtful down drastic draw drawn dream drink drive driven
  drop drove dubious due dumb dump earlier earliest easier easiest easy eat eaten economic edge edit educational
  effect effective efficient either elect electric electronic else embarrass embarrasses empty enable encounter
  encourage end engineer enjoy enormous enough ensure entire equal equivalent escape essential establish
  establishes estimate even ever exact examine excess excessive exchange exclude exclusive excuse execute exist
  expand expect expensive experience experiment experimental expert explain explicit express expresses extend
  extensive external extra extract extreme eye face fail fall fallen false familiar famous fancy far farm
  farther fast faster fastest fatal favour favourite fear feasible feature federal feeds feel fell felt few
  fewer fight figure file fill film final financial find fine finish finishes finite firm fish fishes fit fix
  fixes flag flash flashes flat flavour flew flexible flies float flow flown follow for foreign forever forget
  forgot forgotten form formal format former frame free fresh fries fry full function fund fundamental further
  furthest future gain game gas gather gave generate genuine get give given global goes gone got gotten graphic
  grateful grave greatest grew grind gross ground grow grown growth guarantee guard guess guesses guide hand
  handle handy hang happen hard harder hardest harm harmful harmless hate heads healthy hear heard heat held
  helpful hence her herself hid hidden hide higher highest him himself hint his historical hit hold hole honest
  horrible hot house how however huge hung hunt hurry ideal identical identify ignore ill illegal imagine
  immediate impact implement implies important impose impossible improve inadequate incline include incompatible
  incomplete inconsistent inconvenience incorrect independent index indicate individual industrial inferior
  infinite influence initial innocent insert insist install instant instead integral intelligent intend interact
  interest interface internal international interpret into introduce invalid invent investigate invisible invite
  involve irrelevant irritate isolate issue itself join judge jump just justifies justify keen kept key kid kill
  kind knew knock know label labour lack land larger largest late latest latter lazy leach lead learn least left
  legal lend lesser let level liable lie lift like likewise limit link list little live load loan local logical
  longer longest loose lose love lowest mad made magnetic mail main maintain major make manage manner manual
  many map market marks marry massive master match matches matter maybe mean meaningful meaningless meant
  measure medical medium meet mention mere merit mess messy met might mind minimal minor mislead miss misses
  mistake mistaken mistook misunderstand misunderstood mix mixes model modern modifies modify most motion move
  much multiple myself mysterious naive name national natural nearby nearer nearest necessary needs negative
  neither nervous net network next nicer nicest noisy nor normal note notice nowhere numerical numerous obey
  obscure observe obtain obvious occasional occupies occupy occur odd off offer official often older oldest omit
  once onto operate oppose opposite optional order ordinary organise original otherwise ought ours ourselves out
  overall owe own pack package paid painful pair parallel park partial particular parties party passes past
  patch patient pause pay peak pen perfect perform permit personal persuade phase physical pick pile place plan
  plant plastic play pleasant plenty plug plus pointless points police poll pool pop popular position positive
  post potential pound power powerful practical practise precise prefer preferable prepare present preserve
  press presses prevent previous price primary prime primitive print prior private process processes produce
  professional programme progress project promise prompt proper propose protect protest prove provide public
  publish publishes pull purchase push pushes put qualifies qualify question quick quicker quickest quiet quit
  quite quote raise ran random range rapid rare rate rather raw reaches react read readable ready real realise
  reason reasonable recall receive recent recognise recommend record recover reduce redundant reference reflect
  refuse regard regardless register regret regular reject relate relative release relevant reliable reluctant
  remark remember remind remote remove repeat replace replies represent representative reproduce request require
  reserve resident resort respect respond responsible rest restart restore restrict result return reveal reverse
  review rewrite rid ride ridiculous right rise risk roll root routine rule run rush safer safest said same
  sample sat satisfies satisfy save saw say scale scan score scratch screen searches secondary secret secure see
  seek seem select sell send sense sensible sensitive sent sentence separate sequence serial serious serve set
  settle shall shape share she shift shop short shorter shortest show shut side sign significant similar simple
  simpler simplest simultaneous single sit size sleep slip slow slower slowest smaller smallest social soft sold
  solid solve somehow sometimes somewhat somewhere sooner soonest sophisticate sort sought sound spare speak
  special specific specifies specify spell spend spent spite split spoke spoken spot square stable staff stage
  stand standard start state stay steal step stick still stock stood stop store straight straightforward strange
  stream strict strike strings struck stuck studies study stuff style subject submit subsequent substantial
  substitute subtle successful such sudden suffer suffice sufficient suggest suit suitable sum superior supplies
  support suppose sure surprise survive suspect suspend switch switches take taken talk taste taught tax teach
  teaches technical tedious tell tend terminal text thank their them themselves then theoretical thereby
  therefore they thin think those though thought threw throughout throw thrown thus tie tight till together
  token told too took top total touch touches track traditional train transfer translate transport trap travel
  treat trial trick tries trip trouble true trust try tune turn twice type typical ultimate unable unacceptable
  unaware uncertain unclear underneath understand understood unfortunate unhappy unique unite universal unknown
  unlike unnecessary unpleasant unreasonable unsuitable unusual update upon upset upwards useful useless usual
  vacation vague valid valuable value varies various vary view visible visit vital voice vote walk want war
  waste watch watches wear welcome went what whatever wheel whenever where whereas whereby wherever whether
  whilst whoever whole whom whose why wide wider widespread widest wild will win wire wise wishes with withdraw
  won wooden wore work worn worries worry worse worst worth worthwhile worthy would write written wrong wrote
  yet you young your yourself
  `
    .trim()
    .split(/\s+/),
);

/** Whether a word of a NAVTEX message is a common English one, and so not part of a ship's or place's name. */
export function isEnglishWord(word: string): boolean {
  // The stems are all lower case, set lookups are case-sensitive, and neither pattern below has an
  // `i` flag, so without this step a word in capitals such as "ALLOWS" would fail every test.
  // Nothing else is normalised: a comma or full stop still attached to the word makes all the
  // tests fail, so callers have to pass the bare word.
  const lowerCase = word.toLowerCase();
  // The tests run from exact to loose. Dropping one final "s" reduces "allows" to "allow", but
  // would turn "crashes" into "crashe", which is why forms in "-es" and "-ies" stand in the list
  // themselves. The last test ignores the list and looks only at the ending: "drifting" passes
  // although "drift" isn't a stem. Its two leading characters keep short words out, so "red" and
  // "king", with one letter before the ending, don't match. An empty string gives false, as does a
  // lone "s".
  return (
    STEMS.has(lowerCase) || STEMS.has(lowerCase.replace(/s$/, '')) || /.{2}(?:ed|ing|ly)$/.test(lowerCase)
  );
}
