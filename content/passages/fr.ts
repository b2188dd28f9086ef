/*
 * Gives the French wording for sailing routes and longer voyages, one short note per id, mostly
 * about direction, wind, current and hazards. Warnings that several routes share stand once as
 * constants, and template literals append them to a route's own words while the module loads, so
 * whoever reads the exported object gets finished strings with nothing left to fill in. The
 * constants must stay above the object, because a const read before its declaration throws. The
 * English module is imported as a type only, so that import vanishes before run time and serves
 * just to check the shape of the French object.
 */
import type { passages as english } from './en';

/**
 * Appended to AN151, AN152, AN154, AN155 and AN156, so one edit here changes five notes. AN134 and
 * AN135 also pass south of these banks, but they mention fog and ice in their own words and end
 * with the June storm warning instead; a change to the ice advice has to be made there by hand.
 * The months are part of the sentence and nothing compares them with a departure date, so the text
 * reads the same whatever month the reader has in mind.
 */
const iceOnBanks = 'Icebergs et brume sur les bancs de Terre-Neuve, surtout de mars à juillet.';
/**
 * Kept apart from the Newfoundland warning because place and season differ: this ice drifts off
 * southern Greenland and the text gives only an end, July, where the other gives a span from March
 * to July. AN161 and AN162 use it. In AN162 it follows a sentence about icebergs in the Labrador
 * Sea all summer, so the two together cover both ends of the trip; shortening one to avoid
 * repetition would lose a different stretch of water.
 */
const greenlandIce = 'Des glaces dérivent au large du sud du Groenland, souvent jusqu’en juillet.';
/**
 * The stream runs broadly northward along the American coast, so a north wind blows against the
 * water and makes the waves short and steep, while a south or west wind does not oppose it; that
 * is why the advice names those two. Naming the stream in a route does not bring this warning
 * along: AN133, AN142 and AN151 mention it without the constant, so each route has to ask for it.
 * Where a storm warning is appended too, as in AN141 or AN147, this one comes first.
 */
const gulfStream =
  'Un vent de nord contre le Gulf Stream lève une mer dangereuse : traversez-le par vent de sud ou d’ouest.';
/**
 * Same mechanism as the Gulf Stream warning with the directions turned round: this current sets
 * south-westward along the African coast, so the dangerous wind is the one from the south-west.
 * The advice has two branches, wait for a forecast without such a wind, or close the coast if it
 * comes while under way, and both are needed because IS15 and IS56 reach this water after a long
 * leg and cannot simply stay in port. IS63 uses it as well, for the trip between ports.
 */
const agulhas =
  'Un vent de sud-ouest contre le courant des Aiguilles lève une mer dangereuse : attendez une prévision qui n’en annonce pas, ou serrez la côte quand il arrive.';
/**
 * Speaks of the sea state, whereas AN104 already says in its own sentence that the wind is
 * strongest near this coast, so the two add up there instead of repeating each other. AN103 and
 * AN109 use it too. The span runs across the new year, December to March; anyone turning it into
 * numbers must treat it as months 12, 1, 2 and 3, since a plain test for a month between 12 and 3
 * matches nothing.
 */
const colombia = 'La mer est la plus forte au large de la Colombie, de décembre à mars.';
/**
 * States past attacks and then sends the reader to the authorities, without saying how things
 * stand now, so the sentence does not turn false when the situation changes. Keep that form when
 * editing: a present-tense claim about the danger would need constant upkeep. IN24, IN25, IN26 and
 * IN33 carry it. Its second sentence is word for word the same as the one in the Venezuela
 * warning, and the two are separate literals, so new wording for that advice has to go into both.
 */
const arabianSea =
  'Des navires ont été attaqués dans le golfe d’Aden, le sud de la mer Rouge et la mer d’Arabie. Renseignez-vous auprès des autorités sur la situation du moment avant tout projet.';
/**
 * Covers Venezuela and Trinidad together, and is appended to AN101, AN102 and AN106. Each of those
 * notes puts the sailing advice first and this last, so the reader meets the route before the
 * reason to reconsider it. In AN106 it follows a remark on winter northers near Yucatán, far from
 * the waters meant here; the warning therefore names its own places and must go on doing so,
 * because the sentence before it gives no clue.
 */
const venezuela =
  'Des voiliers ont été attaqués au large du Venezuela et de Trinité. Renseignez-vous auprès des autorités sur la situation du moment avant tout projet.';
/**
 * The one shared warning that speaks about the program's own data: the built-in coastline leaves
 * out some reefs, so a clear line on the map proves nothing and the reader is told to arrive in
 * daylight. If that coastline is ever replaced, this sentence has to be checked again. Every PS
 * route ends with it, as do some IN and PN routes. It comes last even beside another warning, as
 * in IN25. Atlantic notes such as AN105, AN112 and AN113 describe their reefs in their own words.
 */
const reefs = 'La côte intégrée ne montre pas tous les récifs : arrivez de jour.';
/**
 * Tells the reader to look up the latest sightings and gives no season or position, because the
 * animals move and a fixed area would soon mislead. Seven Atlantic routes touching Spain, Portugal
 * or the strait use it: AN12, AN21, AN24, AN25, AN26, AN137 and AN138. The closing pronoun is
 * feminine plural and refers to the orcas, so replacing that noun with a masculine one means
 * changing the pronoun and participle as well.
 */
const orcas =
  'Des orques ont endommagé les safrans de voiliers au large de l’Espagne et du Portugal : voyez où elles ont été signalées en dernier.';
/**
 * Written for a passage begun about June: storms are possible then, more frequent afterwards, and
 * gales follow from autumn to spring, so the season closes behind a late starter. Appending it to
 * a route sailed in another month would make its first words misleading. The second sentence leans
 * on the first through a feminine pronoun standing for the storms. PN25 tells a similar story
 * about typhoons, a masculine noun, and so spells out its own version instead of using this
 * constant.
 */
const earlyStorms =
  'En juin, les premières tempêtes tropicales sont possibles. Ensuite elles se multiplient, et de l’automne au printemps les coups de vent ferment la route.';
/**
 * The autumn counterpart of the June warning, with the risks in reverse: in November the tropical
 * storms are ending while the gales are about to begin, which leaves a narrow gap and explains the
 * advice to pick days by the forecast. AN143, AN145, AN146 and AN147 use it. In AN146 the finished
 * note has three layers, the route's own words, the Gulf Stream warning and then this, joined by
 * the single spaces typed between the placeholders; dropping a space would run two sentences
 * together.
 */
const lateStorms =
  'En novembre, des tempêtes tropicales tardives restent possibles, et peu après les coups de vent ferment la route : choisissez les jours selon la prévision.';

/**
 * The annotation compares this object with the English one, so where that type lists its ids, a
 * missing or extra id fails to compile. It cannot see meaning: a note under the wrong id still
 * passes. Ids are sorted as text, which puts AN109 before AN11 and A19b before A1b. PS102 and PS22
 * share identical wording and should change together. Positions use the French O for west, so 20°
 * N 30° O lies at longitude 30 west. Apostrophes are typographic, because a straight one would end
 * a single-quoted string.
 */
export const passages: typeof english = {
  routes: {
    AN101: `Vers l’ouest, portant dans les alizés et avec le courant, au nord des îles vénézuéliennes. ${venezuela}`,
    AN102: `Vers le nord, en travers des alizés, tandis que le courant porte à l’ouest : visez bien au vent du port. ${venezuela}`,
    AN103: `Portant dans les alizés d’un bout à l’autre, loin de la côte sud-américaine. ${colombia}`,
    AN104: `Vers l’ouest dans les alizés, loin de la côte colombienne, où le vent est le plus fort. ${colombia}`,
    AN105:
      'Au près pour sortir du coin de Panama, puis les alizés adonnent. Les bancs et récifs du Nicaragua et du Honduras s’étendent à plus de cent milles au large : contournez-les au lieu de les traverser.',
    AN106: `Vers l’ouest dans les alizés, puis entre les bancs du Nicaragua et de la Jamaïque. En hiver, des coups de vent de nord atteignent le Yucatán et le golfe du Mexique. ${venezuela}`,
    AN107: `Par le canal du Yucatán, avec le courant qui devient le Gulf Stream. ${gulfStream}`,
    AN108:
      'Vers le sud, en travers des alizés, la mer par le côté. Vent et mer forcissent vers le milieu, surtout en hiver.',
    AN109: `Vers le sud-ouest à travers toute la mer des Caraïbes, aux allures portantes dans les alizés. ${colombia}`,
    AN11: 'À travers le golfe de Gascogne, à l’écart d’Ouessant et de ses courants. La mer est la plus creuse au-dessus du talus continental.',
    AN111:
      'Un jour ou deux aux allures portantes dans les alizés. En hiver, une houle de nord rend certains mouillages intenables.',
    AN112:
      'Vers le nord-ouest à l’extérieur des bancs, les alizés par la hanche. Les Bahamas sont basses : les récifs viennent avant que la terre soit en vue.',
    AN113:
      'Vers le nord, hors des alizés et à travers des vents variables. Les récifs des Bermudes s’étendent sur des milles au nord et à l’ouest des îles : arrivez par le sud-est.',
    AN114: `Vers le nord-ouest, hors des alizés, puis à travers le Gulf Stream jusqu’à la côte. ${gulfStream}`,
    AN115: `Vers le nord avec le Gulf Stream, qui peut ajouter cinquante milles et plus à une journée. ${gulfStream}`,
    AN12: `À travers le golfe de Gascogne jusqu’au cap Finisterre, puis vers le sud avec les alizés portugais, les vents de nord de l’été. ${orcas}`,
    AN121:
      'La grande traversée des alizés : vers le sud-ouest jusque vers 20° N 30° O, où ils sont établis, puis vers l’ouest. Avant décembre, ils sont souvent encore faibles.',
    AN122:
      'Vers le sud-ouest dans les alizés de nord-est. La poussière du Sahara peut cacher les îles jusqu’au dernier moment.',
    AN123: 'La traversée la plus courte vers les Caraïbes, dans des alizés plus réguliers que plus au nord.',
    AN124: 'Vers le sud-ouest, au-delà des Canaries, jusqu’aux alizés établis, puis vers l’ouest avec eux.',
    AN125:
      'Vers le sud dans les vents de nord, en passant les Selvagens, une réserve naturelle où il faut un permis pour débarquer. Entre les Canaries, le vent est bien plus fort qu’au large.',
    AN126:
      'À travers le pot au noir et l’équateur jusqu’aux alizés de sud-est. Couper la ligne vers 28° O laisse de quoi parer la pointe nord-est du Brésil.',
    AN127:
      'Le long de l’Afrique dans les alizés, bien au large. Devant le Sahara occidental et la Mauritanie, beaucoup de bateaux de pêche, et de la brume sèche.',
    AN128:
      'Vers le nord-ouest avec un fort courant, à travers le pot au noir jusqu’aux alizés de nord-est. Devant l’Amazone, attention aux arbres à la dérive.',
    AN13: 'Au large du cap Finisterre, puis portant dans les alizés portugais, qui soufflent du nord en été.',
    AN131:
      'Vers le nord jusqu’aux vents d’ouest, puis vers l’est par le nord de l’anticyclone des Açores. Il se déplace : suivez-le d’après la prévision, et ayez du gazole pour les calmes.',
    AN132: `Vers l’est par le nord de l’anticyclone des Açores : trop au sud il n’y a pas de vent, trop au nord il y en a trop. ${earlyStorms}`,
    AN133: `À travers le Gulf Stream, puis vers l’est avec les vents d’ouest, au sud des bancs de Terre-Neuve. ${earlyStorms}`,
    AN134: `Vers le nord-est, au sud des bancs de Terre-Neuve, de leur brume et de leurs glaces, puis vers la Manche avec les vents d’ouest. ${earlyStorms}`,
    AN135: `Vers le nord-est, au sud des bancs de Terre-Neuve, de leur brume et de leurs glaces, puis vers l’Irlande avec les vents d’ouest. ${earlyStorms}`,
    AN136:
      'Vers le nord, hors de l’anticyclone des Açores, puis vers le nord-est avec les vents d’ouest. Les navires se multiplient dès l’entrée de la Manche.',
    AN137: `Vers l’est, d’abord par vent faible, puis en travers des alizés portugais, qui sont les plus forts près de la côte l’après-midi. ${orcas}`,
    AN138: `Vers l’est jusqu’au détroit de Gibraltar. Le levanter, un fort vent d’est, peut fermer le détroit pendant des jours. ${orcas}`,
    AN139:
      'Vers le nord-est avec les vents de sud-ouest, entre l’anticyclone des Açores et les dépressions qui passent sur l’Irlande.',
    AN14: 'Vers le sud-ouest, en travers des vents dominants, qui faiblissent près de l’anticyclone des Açores. Ayez du gazole pour les calmes.',
    AN141: `Vers le sud-est à travers le Gulf Stream et ses tourbillons. Les récifs des Bermudes sont au nord : contournez-les par l’est. ${gulfStream} ${earlyStorms}`,
    AN142: `Vers le sud, hors de la brume de la Nouvelle-Écosse et à travers le Gulf Stream. ${earlyStorms}`,
    AN143: `Vers le sud, à travers des vents variables jusqu’aux alizés. ${lateStorms}`,
    AN144:
      'L’Intracoastal Waterway mène derrière la côte, de Norfolk à la Floride. Elle est abritée et peu profonde, avec des ponts fixes de 65 pieds (19,8 m) de tirant d’air et moins : un mât plus haut doit passer par le large.',
    AN145: `Vers le sud, à travers des vents variables jusqu’aux alizés. Gagnez d’abord un peu dans l’est : c’est de là qu’ils soufflent. ${lateStorms}`,
    AN146: `À travers le Gulf Stream et vers l’est jusque vers 65° O, puis vers le sud : qui descend plus tôt remonte ensuite contre les alizés. ${gulfStream} ${lateStorms}`,
    AN147: `Vers le sud, à l’extérieur du Gulf Stream, qui porte contre le bateau. ${gulfStream} ${lateStorms}`,
    AN148:
      'Contre les alizés par le vieux canal de Bahama et le passage du Vent, puis vers le sud à travers la mer des Caraïbes, la mer par le côté.',
    AN149:
      'Contre le courant qui sort du canal du Yucatán à plusieurs nœuds. Jusqu’en avril, les coups de vent de nord y lèvent une mer creuse.',
    AN15: 'Vers le sud à travers la mer Celtique et le golfe de Gascogne, assez à l’ouest pour avoir de l’eau à courir dans un coup de vent d’ouest.',
    AN151: `Vers l’est avec le Gulf Stream et les vents d’ouest, au sud des bancs de Terre-Neuve. ${iceOnBanks}`,
    AN152: `Vers l’est avec le Gulf Stream et les vents d’ouest, au sud des bancs de Terre-Neuve, vers une côte où les navires sont nombreux. ${iceOnBanks}`,
    AN153: `Vers le nord-ouest à travers le Gulf Stream, après avoir contourné les récifs des Bermudes par l’est. ${gulfStream} ${earlyStorms}`,
    AN154: `Vers l’est avec les vents d’ouest, d’abord dans l’eau froide et la brume. ${iceOnBanks}`,
    AN155: `Vers le sud-est, de l’eau froide aux calmes de l’anticyclone des Açores. ${iceOnBanks}`,
    AN156: `Le plus court chemin d’Amérique en Europe, avec les vents d’ouest. ${iceOnBanks}`,
    AN157:
      'Vers le nord-est avec les vents de sud-ouest de l’été, qui apportent la brume. Les marées de la baie de Fundy se font sentir loin au large. À partir d’août, des ouragans peuvent atteindre la Nouvelle-Écosse.',
    AN16: 'Vers le sud-ouest en plein Atlantique, souvent au près, jusqu’aux petits airs de l’anticyclone des Açores.',
    AN161: `Vers le sud-ouest autour du cap Farvel, loin de la terre ; les coups de vent y sont nombreux en été aussi. ${greenlandIce}`,
    AN162: `Vers le sud à travers la mer du Labrador, où des icebergs dérivent tout l’été. ${greenlandIce}`,
    AN178: 'Vers le sud-est en plein océan, le plus souvent par vent d’ouest. Partez entre deux dépressions.',
    AN18: 'Autour de Land’s End et des Scilly, avec leurs dispositifs de séparation du trafic, puis vers le nord-ouest à travers la mer Celtique.',
    AN19: 'Par la mer d’Irlande et les forts courants du canal du Nord, ou autour de la côte ouest de l’Irlande, ouverte au large.',
    AN21: `Autour du cap Finisterre, puis le long de la côte avec les vents de nord de l’été. Il y a de la brume et des filières de casiers ; la houle ferme les barres des rivières. ${orcas}`,
    AN22: 'Vers l’ouest, des alizés portugais aux petits airs de l’anticyclone des Açores. Ayez du gazole pour les calmes.',
    AN23: 'Vers le sud-ouest dans les alizés portugais de l’été, la houle par la hanche.',
    AN24: `Vers le sud dans les alizés portugais. Entre les Canaries, le vent est bien plus fort qu’au large. ${orcas}`,
    AN25: `Sortez du détroit avec un courant favorable, et pas contre un fort vent d’ouest ; ensuite, les vents de nord viennent par le travers. ${orcas}`,
    AN26: `Sortez du détroit avec un courant favorable, puis vers le sud-ouest dans les vents de nord du Maroc, à l’écart des filets le long de sa côte. ${orcas}`,
    AN31: 'À travers la mer du Nord, entre des champs de pétrole et de gaz qu’il faut laisser à bonne distance.',
    AN32: 'Vers le nord, au-delà de l’île aux Ours, par des nuits à peine sombres. Des glaces peuvent atteindre la côte du Svalbard en été aussi : consultez les cartes des glaces, et déclarez le voyage au gouverneur du Svalbard avant de partir.',
    AN33: 'Vers le nord-ouest en plein océan, entre deux dépressions. Entre les Féroé, les courants de marée sont très forts.',
    AN34: 'Des Hébrides vers le nord, en plein océan. Entre les Féroé, les courants de marée sont très forts : calez l’arrivée sur eux.',
    AS11: 'Vers le nord-ouest jusqu’aux alizés de sud-est, avec le courant froid de Benguela. Quittez Le Cap derrière un front, pas devant.',
    AS13: 'Vers l’ouest dans les alizés de sud-est, réguliers et rarement forts, toute l’année.',
    AS25: 'Le long du Brésil et de l’Uruguay, où le vent change à chaque front. Le pampero, un brusque coup de vent de sud-ouest, arrive avec un rouleau de nuages sombres.',
    AS26: 'Vers le sud, dans les vents d’ouest de l’océan Austral, où les coups de vent arrivent presque sans prévenir. Près de la côte, ils lèvent moins de mer.',
    IN21: 'Vers l’ouest dans la mousson de nord-est, par le nord de Sumatra. Au sud du Sri Lanka, la route croise l’une des voies maritimes les plus fréquentées.',
    IN22: `Vers le sud-ouest dans la mousson de nord-est. Les courants entre les atolls sont forts. ${reefs}`,
    IN23: 'La mousson de nord-est donne de bons vents de janvier à mars. De juin à septembre, la mousson de sud-ouest apporte des coups de vent en mer d’Arabie.',
    IN24: `Dans la moitié nord, le vent est contraire toute l’année, et des récifs bordent les deux rives. ${arabianSea}`,
    IN25: `Vers le nord-ouest à travers la mer d’Arabie, dans la mousson de nord-est. ${arabianSea} ${reefs}`,
    IN26: `Vers l’ouest à travers la mer d’Arabie, dans la mousson de nord-est et sur une mer calme. ${arabianSea}`,
    IN27: 'Vers le nord, le long d’une côte abritée de la mousson de nord-est. Attention aux filets de pêche.',
    IN28: 'Par le détroit de Malacca, à côté de l’une des voies maritimes les plus fréquentées du monde. Filets, longs remorquages et bois flottants rendent les nuits difficiles.',
    IN31: 'Autour du cap Comorin, où la mousson souffle fort du golfe de Mannar. Beaucoup de bateaux de pêche n’ont pas de feux.',
    IN32: `Vers le sud-ouest dans la mousson de nord-est, avec le courant. ${reefs}`,
    IN33: `Vers le sud-est à travers la mer d’Arabie, par vent faible. ${arabianSea}`,
    IN34: 'Vers l’est dans la mousson de sud-ouest : rapide, avec des grains et de fortes pluies.',
    IN35: 'Vers l’est dans la mousson de sud-ouest, à l’écart des navires du sud du Sri Lanka. Les grains apportent de fortes pluies.',
    IN36: `À travers l’équateur, où calmes et grains alternent. De juin à septembre, les alizés de sud-est remontent presque jusqu’à lui. ${reefs}`,
    IN37: 'Un court trajet vers le nord-est, dans la mousson de sud-ouest et ses grains.',
    IS11: 'Vers l’ouest dans les alizés de sud-est, avec une houle de l’océan Austral par le travers.',
    IS12: 'Une longue course dans des alizés forts. La houle de l’océan Austral croise la mer et la rend dure.',
    IS13: 'Vers le nord-ouest depuis l’Australie jusqu’aux alizés de sud-est, puis vers l’ouest avec eux.',
    IS14: 'Vers l’ouest par la mer de Timor, par petits vents de sud-est, à l’écart de ses champs de pétrole et de gaz.',
    IS15: `Vers l’ouest dans les alizés, bien au sud de Madagascar, puis sur le passage des fronts. ${agulhas}`,
    IS56: `Vers le sud par le canal du Mozambique, dont le courant longe la rive ouest. ${agulhas}`,
    IS57: 'Vers le sud-ouest en travers des alizés jusqu’au cap d’Ambre, où vent et courant sont forts : passez au large, ou tout près de jour.',
    IS61: 'Les vents d’ouest soufflent au sud de 35° S. La route se fait en été, et les coups de vent y viennent alors aussi.',
    IS62: 'Vers le sud jusqu’aux vents d’ouest, vers 40° S, puis 4 000 milles avec eux. Les coups de vent viennent en été aussi, et il n’y a aucun port en chemin.',
    IS63: `De port en port autour du sud de l’Afrique, entre deux fronts. Les ports sont rares en chemin. ${agulhas}`,
    IS64: 'Vers le nord le long de la côte avec les vents de sud, puis dans les alizés de sud-est.',
    ME1: 'Le long de l’Espagne, par vents faibles et changeants. Un levanter, le fort vent d’est, peut s’opposer au bateau pendant des jours.',
    ME2: 'Vers l’est à travers la mer Ionienne, en été le plus souvent par vent de nord-ouest.',
    PN11: 'Vers le sud-ouest jusqu’aux alizés, puis avec eux. Plus on est au sud, plus le vent est régulier.',
    PN12: 'Vers le nord jusqu’au-delà de l’anticyclone du Pacifique, puis vers l’est avec les vents d’ouest. La ligne droite mène contre les alizés.',
    PN13: 'Le long de la Basse-Californie dans les vents de nord-ouest, avec peu de ports en chemin.',
    PN14: 'Vers l’ouest dans les alizés, après quelques jours de petits airs au large du Mexique.',
    PN15: 'Des semaines de petits airs au large de l’Amérique centrale, puis les alizés. Ayez de l’eau et du gazole pour bien plus de jours que la distance ne le dit.',
    PN16: 'Le long de la côte, le plus souvent par vent faible. D’octobre à avril, des coups de vent soufflent de la terre dans les golfes de Tehuantepec et de Papagayo : traversez-les par temps calme, tout près de la côte.',
    PN17: 'Vers le nord, en travers des alizés et par les calmes de l’anticyclone du Pacifique, puis avec les vents d’ouest dans la brume et le froid.',
    PN18: 'Vers le nord jusqu’au-delà de l’anticyclone du Pacifique, puis vers l’est avec les vents d’ouest.',
    PN19: 'Vers le sud, le long d’une côte ouverte où les feux sont rares. Derrière les îles, il y a une route abritée, aux forts courants de marée.',
    PN21: 'Vers le sud dans les vents de nord-ouest de l’été, les plus forts devant le cap Mendocino. La brume est fréquente, et la plupart des ports ont une barre.',
    PN22: `Vers le sud-ouest dans les alizés, avec le courant. ${reefs}`,
    PN23: 'À travers la mer de Chine méridionale à la fin de la mousson de nord-est, au largue. Les navires et les bateaux de pêche sont nombreux.',
    PN24: 'Les alizés soufflent entre 10° et 20° N. À l’ouest de 180°, il y a des typhons toute l’année, surtout de juillet à octobre.',
    PN25: 'Vers le nord-est avec le courant chaud du Kuroshio jusque vers 42° N, puis vers l’est avec les vents d’ouest, souvent dans la brume. Des typhons sont possibles au début : partez quand l’un d’eux est passé, jamais devant. Ensuite ils se multiplient, et en hiver les coups de vent ferment la route.',
    PN31: `Vers le nord, hors des alizés, à travers la route des typhons et dans le fort courant du Kuroshio. ${reefs}`,
    PS102: `Vers le sud, hors des alizés, sur le passage des anticyclones et des dépressions : arrivez en Nouvelle-Zélande avant le front suivant. ${reefs}`,
    PS103: `Vers le nord derrière un front, jusqu’aux alizés. ${reefs}`,
    PS104: `Vers le nord-est derrière un front, en restant dans l’est jusqu’aux alizés. ${reefs}`,
    PS105: `Vers l’ouest dans les alizés. ${reefs}`,
    PS106: `Vers l’ouest dans les alizés, au sud de la Nouvelle-Calédonie et à l’écart des récifs de la mer de Corail. ${reefs}`,
    PS107: `Vers l’ouest dans les alizés, au sud des récifs de la mer de Corail. ${reefs}`,
    PS11: `Vers le sud-ouest, par petits airs et grains, dans des courants changeants. ${reefs}`,
    PS12: `Vers le sud-ouest jusqu’aux alizés de sud-est établis, puis vers l’ouest avec eux pendant quelque trois semaines. ${reefs}`,
    PS13: `Au-delà des Galápagos jusqu’aux alizés de sud-est : environ quatre semaines en mer sans un port. ${reefs}`,
    PS14: `Vers le sud, en travers des alizés, souvent au près. L’île de Pâques n’a pas de port abrité : quelqu’un doit rester à bord. ${reefs}`,
    PS15: `Vers l’ouest par le bord sud des alizés, où le vent change, en passant Pitcairn. ${reefs}`,
    PS16: `Vers le nord-ouest dans les alizés, au sud des Tuamotu et de leurs courants. ${reefs}`,
    PS17: `Vers le sud-ouest dans les alizés, par le nord des Tuamotu. ${reefs}`,
    PS18: `Vers l’ouest dans les alizés, qui cèdent de temps en temps à la pluie et à des vents changeants. ${reefs}`,
    PS21: `Vers l’ouest dans les alizés, en passant le récif de Beveridge, à fleur d’eau. ${reefs}`,
    PS22: `Vers le sud, hors des alizés, sur le passage des anticyclones et des dépressions : arrivez en Nouvelle-Zélande avant le front suivant. ${reefs}`,
    PS23: `Vers l’ouest dans les alizés, à travers les îles Lau, où beaucoup de récifs sont loin de toute terre. ${reefs}`,
  },

  voyages: {
    A10a: 'Le premier pas vers le large, et le début de bien des voyages plus longs.',
    A10b: 'Trois ans, trois traversées vers les Caraïbes et trois retours : par les Bermudes, par les États-Unis et par Terre-Neuve.',
    A15a: 'Un été en Irlande, en Espagne et aux Açores, puis vers les Canaries avant l’hiver.',
    A15b: 'Vers le sud en été, la traversée dans les alizés après la saison des tempêtes, puis d’île en île jusqu’aux Vierges.',
    A15c: 'Le tour de l’Atlantique Nord en un an : vers les Caraïbes avec les alizés, et retour avec les vents d’ouest par les Bermudes et les Açores.',
    A15e: 'Un été dans le Grand Nord. Les glaces décident jusqu’où il mène.',
    A16a: 'Sortir de la Méditerranée en été ou en automne, et traverser quand les alizés sont établis.',
    A16b: 'De la Méditerranée à Panama, par l’Atlantique.',
    A16c: 'De la Méditerranée autour de l’Atlantique Nord et retour, avec un printemps et un été en Amérique du Nord.',
    A18a: 'En Europe d’une seule traite, avec les vents d’ouest.',
    A18b: 'En Europe au début de l’été, et retour avec les alizés en hiver.',
    A19b: 'Vers les Caraïbes par les Bermudes. La saison des tempêtes sépare les deux traversées : passez-la ailleurs.',
    A1b: 'Vers la Manche au printemps, par les Bermudes et les Açores.',
    A1c: 'Vers le Portugal au printemps, par les Açores.',
    A1d: 'À Panama, et donc au Pacifique, avant la saison des tempêtes.',
    A1f: 'D’île en île jusqu’aux États-Unis, avant la saison des tempêtes.',
    A20a: 'Un court été de glace et de brume, dans le sillage des Vikings.',
    I1a: 'De la Thaïlande au Cap par les îles de l’océan Indien, hors de leur saison des cyclones.',
    P1a: 'Autour de l’anticyclone du Pacifique Nord en un été, avec les vents qui en font le tour.',
    P2a: 'Les îles du Pacifique Sud en une saison, puis vers le sud avant les cyclones.',
    W1a: 'Le tour du monde dans les alizés, par Panama et le cap de Bonne-Espérance. Il prend environ quatre ans, les saisons des cyclones se passant hors de leur portée.',
  },
};
