/*
 * French texts on arriving in a country by yacht: three general ones on the Q flag and ports of
 * entry, on Schengen and on the European Union, then two tables keyed by country, one describing
 * the coast and one telling what to do on arrival. The shape comes from the English texts by a
 * type-only import, so nothing of the English is loaded at run time. Sentences that hold for
 * several countries stand once as constants, and the second table points to them. They must come
 * before the exported object, which reads them as soon as the module loads.
 */
import type { countries as english } from './en';

/**
 * Shared by five keys under formalities: hawaii, united-states, puerto-rico, us-virgin-islands and
 * guam. An edit here changes all five at once, so the sentence may say only what holds in each of
 * them; something that concerns Guam alone needs a text of its own under that key. It opens with
 * the visa because that has to be settled before sailing: somebody who may fly in without one can
 * still need one on a private boat. Reporting to customs comes second, as it is done on arrival.
 * Of the five, only hawaii also has a text under introduction.
 */
const unitedStates =
  'L’exemption de visa ne vaut pas à bord d’un bateau privé : la plupart des étrangers ont besoin d’un visa. Signalez votre arrivée aussitôt aux douanes (Customs and Border Protection).';
/**
 * Shared by nine keys, from french-polynesia to st-martin. It answers a wrong guess: a French
 * territory looks like part of Schengen, yet a boat from mainland France has to clear in as one
 * from abroad does. The azores and canary-islands must not point here, although they too are
 * islands far from their mainland: they are inside Schengen with Portugal and Spain, and their own
 * texts say so. The sentence names no territory, which lets it fit all nine, and it replaces the
 * whole entry, so a rule for one of them means giving that key its own string.
 */
const frenchOverseas =
  'Le territoire est français, mais hors de Schengen : faites la clearance d’où que vous veniez, même de France métropolitaine.';
/**
 * The entire formalities text for israel, lebanon, libya and russia. It gives no procedure for
 * these four, only the question to settle before any planning. The country appears as “y”, without
 * name or gender, so that the sentence reads correctly under each key. When one of them gets rules
 * of its own, keep this advice in the new text, since replacing the constant drops it for that
 * country.
 */
const askAtHome = 'Vérifiez d’abord si les autorités de votre pays déconseillent d’y voyager.';
/**
 * For countries where an agent is compulsory, here maldives and sri-lanka. Weaker cases keep their
 * own wording, and pointing them here would turn advice into a duty: for turkey an agent is the
 * usual way to get the transit log, and for indonesia the reader is told to ask whether one is
 * needed. The galapagos-islands demand an agent too, but also a clean hull, so this sentence alone
 * would lose half of the rule. “Avant d’arriver” matters, because the agent has to be found while
 * there is still time.
 */
const agent = 'La clearance passe obligatoirement par un agent : trouvez-le avant d’arriver.';

/**
 * Keys stay in English, because they are what a text is looked up by; only the values are
 * translated. Introduction covers fewer countries than formalities: norway, canada and turkey, for
 * instance, have rules but no description, so a reader of that table must cope with a missing
 * entry. Keep Schengen and the Union apart: cyprus is in the Union only, norway and iceland in
 * Schengen only. The 90 days count over a sliding window: after 60 days inside during the last
 * 180, 30 are left. Apostrophes are typographic, since a straight one would end the string.
 */
export const countries: typeof english = {
  everywhere:
    'Hissez le pavillon Q en entrant dans les eaux du pays, rejoignez d’abord un port d’entrée, et ne laissez personne descendre à terre tant que tout n’est pas en règle. Seul le skipper peut aller se déclarer, et seulement là où les autorités ne montent pas à bord. Gardez les papiers sous la main. Les règles changent : renseignez-vous auprès des autorités avant de partir.',
  schengen:
    'Le pays fait partie de Schengen. En règle générale, qui vient d’un autre pays de Schengen n’est pas contrôlé comme venant de l’étranger : pavillon Q et tampons concernent les arrivées de l’extérieur. Pour la douane, c’est l’Union européenne qui compte, dont la Norvège et l’Islande ne font pas partie. Les citoyens de pays extérieurs à Schengen et à l’Union peuvent rester au plus 90 jours sur toute période de 180, sauf titre de séjour ou visa de long séjour.',
  eu: 'Un bateau immatriculé hors de l’Union européenne, dont le propriétaire réside hors de l’Union, peut y rester 18 mois sans droits ni TVA. Les bateaux sous pavillon de l’Union ont à bord un justificatif de leur situation au regard de la TVA.',

  introduction: {
    albania:
      'Une côte sur l’Adriatique et la mer Ionienne, entre le Monténégro et la Grèce. Sarandë est juste en face de Corfou.',
    algeria:
      'Une longue côte entre le Maroc et la Tunisie, bordée de hautes terres. Les voiliers s’amarrent le plus souvent dans des ports de commerce et de pêche.',
    bulgaria:
      'La rive ouest de la mer Noire, entre la Roumanie et la Turquie. Varna et Bourgas sont chacune dans une large baie.',
    croatia:
      'Plus de mille îles et îlots le long de la rive est de l’Adriatique, pour la plupart proches les uns des autres et du continent.',
    cyprus: 'La plus orientale des grandes îles de Méditerranée, au sud de la Turquie.',
    egypt: 'Deux côtes, en Méditerranée et en mer Rouge, reliées par le canal de Suez.',
    georgia: 'L’extrémité est de la mer Noire, au pied du Caucase.',
    gibraltar:
      'Un territoire britannique sur la rive nord du détroit, dans une baie par ailleurs espagnole. Le vent et le courant décident de l’heure du passage du détroit.',
    greece:
      'Les îles Ioniennes à l’ouest, les nombreux archipels de la mer Égée à l’est. Le canal de Corinthe relie les deux mers.',
    israel:
      'Une côte méditerranéenne ouverte et presque droite, où les voiliers s’amarrent dans des marinas, et Eilat en mer Rouge.',
    italy:
      'Des côtes sur les mers Ligure, Tyrrhénienne, Ionienne et Adriatique, avec la Sardaigne, la Sicile et beaucoup de petites îles.',
    lebanon: 'Une côte courte au fond de la Méditerranée orientale, sous de hautes montagnes.',
    libya: 'Une longue côte, basse le plus souvent, de part et d’autre du golfe de Syrte.',
    malta:
      'Malte, Comino et Gozo, au sud de la Sicile. Les ports autour de La Valette sont vastes et profonds.',
    monaco: 'Deux ports sous des pentes raides, sur la côte entre Nice et l’Italie.',
    montenegro:
      'Les bouches de Kotor, qui s’enfoncent loin entre de hautes montagnes, et une côte ouverte plus au sud.',
    romania: 'Une côte basse sur la mer Noire, avec le delta du Danube au nord.',
    russia: 'Des ports sur des mers très éloignées : la Baltique, la mer Noire et le Pacifique.',
    slovenia: 'Une côte courte au nord de l’Adriatique, entre l’Italie et la Croatie.',
    greenland: 'Des fjords profonds, de la glace sur l’eau et de longues distances entre les villages.',
    iceland:
      'Une île juste au sud du cercle polaire. Les fjords de l’ouest, du nord et de l’est offrent des abris ; la côte sud est basse et ouverte, avec peu de ports.',
    'united-kingdom': 'De fortes marées presque partout, de la Manche aux îles d’Écosse.',
    azores:
      'Neuf îles volcaniques au milieu de l’Atlantique Nord, l’escale habituelle entre les Antilles et l’Europe.',
    'canary-islands':
      'De hautes îles volcaniques au large du Maroc, où beaucoup de voiliers attendent l’alizé avant de traverser l’Atlantique.',
    'cape-verde-islands':
      'Dix îles volcaniques dans l’alizé, à quelque 300 milles du Sénégal : une escale sur la route de la transat.',
    'ascension-island':
      'Une île volcanique isolée au milieu de l’Atlantique Sud, avec un mouillage ouvert devant Georgetown.',
    gambia: 'Un fleuve que l’on remonte loin à la voile, avec le Sénégal des deux côtés du pays.',
    'antigua-and-barbuda':
      'Antigua a beaucoup de baies abritées ; Barbuda, plus au nord, est basse et entourée de récifs.',
    bermuda: 'Un petit archipel à quelque 600 milles de la côte américaine, ceint de larges récifs.',
    nicaragua: 'Deux côtes, sur le Pacifique et sur la mer des Caraïbes.',
    panama: 'Deux côtes reliées par le canal, avec les îles San Blas côté Caraïbes.',
    argentina: 'Du large Río de la Plata au canal de Beagle, une longue côte avec peu d’abris.',
    brazil: 'L’une des plus longues côtes du monde, de la Guyane à l’Uruguay.',
    chile:
      'Une longue côte ouverte au nord, puis des canaux entre des milliers d’îles au sud, jusqu’au cap Horn.',
    colombia:
      'Deux côtes, sur la mer des Caraïbes et sur le Pacifique, et l’île de San Andrés, loin au large du Nicaragua.',
    ecuador: 'Une côte sur l’équateur. Les îles Galápagos en font partie, avec leurs propres règles.',
    'falkland-islands':
      'Deux grandes îles et des centaines de petites, dans les forts vents d’ouest de l’Atlantique Sud.',
    'galapagos-islands':
      'Des îles volcaniques sur l’équateur, classées parc national, à quelque 500 milles de l’Équateur.',
    peru: 'Une côte désertique le long du courant froid de Humboldt, avec peu de ports abrités.',
    hawaii: 'De hautes îles volcaniques dans l’alizé, au milieu du Pacifique Nord.',
    australia:
      'Un continent qui va de la Grande Barrière de corail, sous les tropiques, à la Tasmanie, dans les vents d’ouest.',
    'cook-islands': 'Quinze îles très dispersées dans le Pacifique Sud, avec de petits ports, ou sans port.',
    fiji: 'Plus de 300 îles, souvent ceintes de récifs.',
    'french-polynesia':
      'Cinq archipels sur plus de mille milles : des îles hautes comme les Marquises, et les atolls bas des Tuamotu.',
    'new-zealand':
      'Deux grandes îles. Les baies du nord-est accueillent la plupart des voiliers venus des tropiques.',
    tonga: 'Des eaux abritées entre les îles de Vava’u au nord, des récifs au milieu, et Tongatapu au sud.',
    vanuatu: 'Une chaîne de quelque quatre-vingts îles, dont plusieurs ont un volcan actif.',
    indonesia: 'Des milliers d’îles de part et d’autre de l’équateur, de Sumatra à la Nouvelle-Guinée.',
    japan: 'Quatre îles principales et des milliers de petites, du froid d’Hokkaidō au sud subtropical.',
    macau:
      'Un petit territoire sur la rive ouest de l’embouchure de la rivière des Perles, en face de Hong Kong.',
    malaysia:
      'La péninsule entre le détroit de Malacca et la mer de Chine méridionale, et le nord de Bornéo.',
    singapore: 'Une île sur l’un des détroits les plus fréquentés du monde.',
    thailand: 'La mer d’Andaman avec Phuket à l’ouest, le golfe de Thaïlande à l’est.',
    maldives: 'Une longue double chaîne d’atolls, dont aucun ne dépasse la mer de plus de quelques mètres.',
    'sri-lanka': 'Une grande île au sud de l’Inde, sur la route entre la mer Rouge et Malacca.',
    chagos: 'Des atolls au milieu de l’océan Indien, avec une base militaire à Diego Garcia.',
    madagascar: 'Une très grande île. Les baies et les îles abritées sont au nord-ouest, autour de Nosy Be.',
    mauritius: 'Une île haute ceinte d’un récif, et Rodrigues, plus petite, à quelque 300 milles à l’est.',
    reunion: 'Une haute île volcanique à la côte raide, sans port naturel.',
    seychelles: 'De hautes îles de granit autour de Mahé, et des îles coralliennes basses loin au sud-ouest.',
    'south-africa':
      'Des ports éloignés les uns des autres, sur une côte où le courant des Aiguilles porte contre les coups de vent de sud-ouest et lève une mer dangereuse.',
  },

  formalities: {
    albania:
      'L’Albanie n’est ni dans l’Union européenne ni dans Schengen : faites la clearance d’entrée même après les quelques milles depuis Corfou, et celle de sortie avant d’y retourner.',
    algeria:
      'Renseignez-vous auprès d’un consulat algérien sur les visas de tout l’équipage avant de partir.',
    bulgaria:
      'Qui vient de Roumanie reste dans Schengen ; qui vient de Turquie ou de Géorgie arrive de l’extérieur.',
    croatia:
      'Une taxe pour la sécurité en mer se paie avant de naviguer. Qui vient du Monténégro ou d’Albanie arrive de l’extérieur de Schengen.',
    cyprus:
      'Chypre est dans l’Union européenne mais pas dans Schengen : faites la clearance d’où que vous veniez, même de Grèce. La République tient les ports du nord de l’île pour fermés ; y faire escale d’abord peut être puni.',
    egypt: 'Le canal de Suez a ses propres formalités, en plus de celles du pays.',
    georgia:
      'La Géorgie n’est ni dans l’Union européenne ni dans Schengen : faites la clearance d’où que vous veniez, même de Bulgarie ou de Roumanie.',
    gibraltar:
      'Gibraltar ne fait pas partie de l’Espagne. En 2025, le Royaume-Uni et l’Union européenne ont convenu de nouvelles règles pour leur frontière : demandez lesquelles s’appliquent.',
    greece:
      'Les bateaux de plus de 7 m paient une taxe de navigation. Qui vient de Turquie ou d’Albanie arrive de l’extérieur de Schengen, si court que soit le trajet.',
    israel: askAtHome,
    italy: 'Qui vient de Tunisie, d’Albanie ou du Monténégro arrive de l’extérieur de Schengen.',
    lebanon: askAtHome,
    libya: askAtHome,
    malta: 'Qui vient de Tunisie ou de Libye arrive de l’extérieur de Schengen.',
    monaco: 'Monaco n’est pas dans l’Union européenne, mais forme une union douanière avec la France.',
    montenegro:
      'Une taxe pour la sécurité en mer se paie avant de naviguer. Le Monténégro n’est ni dans l’Union européenne ni dans Schengen : faites la clearance même après les quelques milles depuis la Croatie.',
    romania:
      'Qui vient de Bulgarie reste dans Schengen ; qui vient de Turquie ou de Géorgie arrive de l’extérieur.',
    russia: askAtHome,
    slovenia: 'Qui vient d’Italie ou de Croatie reste dans Schengen.',
    greenland:
      'Le Groenland appartient au royaume du Danemark, mais ni à l’Union européenne ni à Schengen : faites la clearance d’où que vous veniez, même d’Islande ou du Danemark.',
    'faroe-islands':
      'Les Féroé appartiennent au royaume du Danemark, mais ni à l’Union européenne ni à Schengen : renseignez-vous avant de partir, même depuis le Danemark.',
    iceland:
      'L’Islande est dans Schengen mais pas dans l’Union européenne : les bateaux venant de l’Union suivent aussi ses règles de douane.',
    norway:
      'La Norvège est dans Schengen mais pas dans l’Union européenne : les bateaux venant de l’Union suivent aussi ses règles de douane.',
    'united-kingdom':
      'Déclarez le voyage à la Border Force avant de partir pour le Royaume-Uni. Il n’est ni dans l’Union européenne ni dans Schengen.',
    azores:
      'Les îles font partie du Portugal, et avec lui de l’Union européenne et de Schengen. Qui vient des Antilles, d’Amérique ou des Bermudes arrive de l’extérieur.',
    'canary-islands':
      'Les îles font partie de l’Espagne, et avec elle de l’Union européenne et de Schengen, mais ont leurs propres taxes. Qui vient du Maroc arrive de l’extérieur.',
    'cape-verde-islands':
      'Le Cap-Vert est un pays à part entière : faites la clearance même en venant des Canaries, et avant de visiter d’autres îles.',
    'ascension-island':
      'L’île est un territoire britannique doté de sa propre administration : demandez-lui l’autorisation avant de partir.',
    gambia:
      'Faites la clearance à Banjul avant de remonter le fleuve. Le Sénégal, des deux côtés, est un autre pays.',
    'antigua-and-barbuda': 'Les ports indiqués ici sont tous à Antigua : passez-y avant Barbuda.',
    bermuda: 'Appelez Bermuda Radio avant les 30 derniers milles.',
    nicaragua: 'Corinto et San Juan del Sur sont sur le Pacifique, Bluefields sur la mer des Caraïbes.',
    panama: 'Le canal a ses propres formalités, en plus de celles du pays.',
    argentina:
      'Dans le canal de Beagle, la frontière avec le Chili est toute proche : faites la sortie d’un pays avant l’entrée dans l’autre.',
    brazil:
      'Renseignez-vous auprès d’un consulat brésilien sur les visas de tout l’équipage avant de partir.',
    chile:
      'Chaque étape demande l’accord de la marine. L’île de Pâques, avec Hanga Roa, fait partie du Chili.',
    colombia: 'San Andrés fait partie de la Colombie, bien qu’elle soit au large du Nicaragua.',
    ecuador:
      'L’autorisation de visiter les Galápagos est une démarche à part, et seul un agent peut l’obtenir.',
    'falkland-islands':
      'Les îles sont un territoire britannique doté de ses propres douanes : faites la clearance à Stanley.',
    'galapagos-islands':
      'Les voiliers ne sont admis que par l’intermédiaire d’un agent, et avec une carène propre.',
    peru: 'Renseignez-vous auprès d’un consulat péruvien sur les visas de tout l’équipage avant de partir.',
    hawaii: unitedStates,
    'united-states': unitedStates,
    'puerto-rico': unitedStates,
    'us-virgin-islands': unitedStates,
    guam: unitedStates,
    canada: 'Signalez votre arrivée par téléphone.',
    mexico: 'Le bateau a besoin d’un permis d’importation.',
    bahamas: 'Le bateau a besoin d’un permis de croisière.',
    turkey: 'Il faut un « transit log », que l’on obtient le plus souvent par l’intermédiaire d’un agent.',
    australia:
      'Presque tous les étrangers ont besoin d’un visa avant d’arriver. Annoncez-vous au moins 12 heures à l’avance. Le bateau est inspecté à la recherche d’organismes nuisibles.',
    'cook-islands':
      'Faites la clearance à Avatiu (Rarotonga) ou à Arutanga (Aitutaki) avant de visiter d’autres îles.',
    fiji: 'Annoncez-vous au moins 48 heures avant d’arriver.',
    'french-polynesia': frenchOverseas,
    'new-caledonia': frenchOverseas,
    guadeloupe: frenchOverseas,
    martinique: frenchOverseas,
    'french-guiana': frenchOverseas,
    mayotte: frenchOverseas,
    reunion: frenchOverseas,
    'st-barthelemy': frenchOverseas,
    'st-martin': frenchOverseas,
    'new-zealand':
      'Annoncez-vous au moins 48 heures avant d’arriver, venez avec une carène propre, et ne touchez terre que dans un lieu de première arrivée agréé.',
    tonga: 'Annoncez-vous au moins 24 heures avant d’arriver.',
    vanuatu: 'Annoncez-vous au moins 24 heures avant d’arriver.',
    indonesia:
      'Beaucoup de voiliers passent par un agent pour la clearance : demandez avant de partir s’il vous en faut un.',
    japan:
      'Seuls les ports ouverts sont d’accès libre. Pour tout autre port, il faut une autorisation préalable.',
    macau: 'Macao a sa propre frontière, même avec Hong Kong et avec le reste de la Chine.',
    malaysia:
      'Le Sabah et le Sarawak, à Bornéo, contrôlent eux-mêmes les passeports, même quand on vient de la péninsule.',
    singapore:
      'L’Indonésie et la Malaisie sont à quelques milles : faites la sortie d’un pays avant l’entrée dans l’autre.',
    thailand: 'Qui vient de Malaisie y fait d’abord la sortie, même pour le court trajet depuis Langkawi.',
    maldives: agent,
    'sri-lanka': agent,
    chagos:
      'Il n’y a pas de port d’entrée. Il faut un permis obtenu à l’avance, et Diego Garcia est interdite. En 2025, il a été convenu que les îles passent à Maurice : demandez qui délivre le permis.',
    madagascar: 'L’autorisation d’entrée se demande à l’avance (règle de 2024).',
    mauritius: 'Port Mathurin est à Rodrigues, qui fait partie de Maurice.',
    seychelles: 'Faites la clearance à Port Victoria, à Mahé, avant de visiter d’autres îles.',
    'south-africa': 'Tout départ d’un port vers le suivant se déclare aussi.',
  },
};
