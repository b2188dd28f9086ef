/*
 * Holds the wording of the safety features, grouped by feature so that a component imports just
 * the groups it shows. An entry is a pair, English first and French second, and the order alone
 * tells the languages apart. Names in double braces are placeholders that get their values when
 * the text is shown, the way reportGap supplies from and to. A placeholder must therefore have the
 * same name in both languages and in the calling code. WatchkeepingPanel and useNoPositionReason
 * read from here directly.
 */
import { defineTexts } from '../core/i18n/texts';

/**
 * The texts keep apart how the mark came about, because the search depends on it: markedLater and
 * markedBefore say that the position was taken after or before the alarm, markRough how far off
 * the mark may be, and checkIn that the watch timer raised the alarm and nobody pressed the
 * button. In byReckoning, accuracy follows the preceding word without a space, so its value has to
 * bring its own separator, or be empty. goToShort and cancelShort are shorter forms for narrow
 * places; the first differs from goToMOB only in French.
 */
export const mob = defineTexts({
  button: ['MOB', 'MOB'],
  trigger: ['Man Overboard — mark position', 'Homme à la mer — marquer la position'],
  title: ['MAN OVERBOARD', 'HOMME À LA MER'],
  notification: ['MOB — Man Overboard!', 'MOB — Homme à la mer !'],
  marked: [
    'Position marked. Return to MOB position immediately.',
    'Position marquée. Revenez immédiatement à la position MOB.',
  ],
  notMarked: [
    'No position yet: the first one received will be marked.',
    'Pas encore de position : la première reçue sera marquée.',
  ],
  timeInWater: ['Time in water', 'Temps dans l’eau'],
  distance: ['Distance', 'Distance'],
  bearing: ['True bearing', 'Relèvement vrai'],
  isReal: ['This is real', 'C’est réel'],
  waiting: ['Waiting for a position', 'En attente d’une position'],
  markLost: ['The stored position can’t be read.', 'La position enregistrée est illisible.'],
  markedLater: [
    'No position at the alarm: the boat was here {{late}} later.',
    'Pas de position à l’alarme : le bateau était ici {{late}} plus tard.',
  ],
  markedBefore: [
    'No position at the alarm: the boat was here {{early}} earlier.',
    'Pas de position à l’alarme : le bateau était ici {{early}} avant.',
  ],
  boatRough: [
    'The boat’s own position is approximate: {{accuracy}}.',
    'La position du bateau est approximative : {{accuracy}}.',
  ],
  byReckoning: [
    'No satellite fix since {{time}}: the way back is by dead reckoning{{accuracy}}.',
    'Pas de position par satellite depuis {{time}} : le retour se fait à l’estime{{accuracy}}.',
  ],
  markRough: [
    'No satellite fix at the alarm: the fall may have been up to {{distance}} from the mark.',
    'Pas de position par satellite à l’alarme : la chute a pu avoir lieu jusqu’à {{distance}} de la marque.',
  ],
  boatLost: ["The boat's own position is unknown now.", 'La position du bateau est inconnue.'],
  checkIn: [
    'Nobody pressed MOB: the watchkeeper last checked in at {{time}}. The fall happened between that position and this mark.',
    'Personne n’a appuyé sur MOB : dernier pointage du veilleur à {{time}}. La chute a eu lieu entre cette position et la marque.',
  ],
  lastCheckIn: ['Last check-in {{time}}', 'Dernier pointage {{time}}'],
  goToMOB: ['Go to MOB', 'Aller à l’homme à la mer'],
  goToShort: ['Go to MOB', 'Y aller'],
  sarPlanner: ['SAR search planner', 'Plan de recherche SAR'],
  cancel: ['Cancel MOB — person recovered', 'L’équipier est à bord : fin de l’alerte'],
  cancelShort: ['End alarm', 'Fin de l’alerte'],
  resume: ['Resume the alarm', 'Reprendre l’alerte'],
  cancelled: ['Man-overboard alarm ended', 'Alerte « homme à la mer » terminée'],
  unreadable: [
    'A man overboard was marked, but the mark can no longer be read.',
    'Un homme à la mer était marqué ; la marque n’est plus lisible.',
  ],
  doubt: ['Mark ±{{doubt}}', 'Marque ±{{doubt}}'],
  noWind: ['Wind unknown', 'Vent inconnu'],
});

/**
 * The text fromTo is a phrase without capital or full stop, so that it can stand for times in
 * notWatched: with 02:10 and 02:25 the sentence ends in "No watch was kept from 02:10 to 02:25."
 * In isOn the watches come last, after a colon, so that a list of one or of several fits without
 * changing the verb. The labels end and goOn name what happens, since a plain yes or no to the
 * question could be misread.
 */
export const interruptions = defineTexts({
  notWatched: [
    'Brivanta stopped unexpectedly and has restarted. No watch was kept {{times}}.',
    'Brivanta s’est arrêté de façon inattendue, puis a redémarré. Aucune veille {{times}}.',
  ],
  fromTo: ['from {{from}} to {{to}}', 'de {{from}} à {{to}}'],
  lost: [
    'The watch that was on has not come back after the restart: start it again',
    'La veille en cours n’a pas repris après le redémarrage : relancez-la',
  ],
  question: ['Stop watching?', 'Arrêter la veille ?'],
  isOn: ['Quitting Brivanta stops: {{watches}}.', 'Ceci s’arrêtera si vous quittez Brivanta : {{watches}}.'],
  end: ['Stop and quit', 'Arrêter et quitter'],
  goOn: ['Keep watching', 'Continuer la veille'],
});

/**
 * Some texts contain the unit and others don't: draggingBy, draggingFar, untilChain and
 * noPositionFor take a bare number, while distance in dragsBy and accuracy in coarse must come
 * with their unit. So 35 as metres gives "35 m away", but the same 35 as distance would give "35
 * away". useNoPositionReason returns noFix, notSecure or refused, each with its own remedy. The
 * once a minute in keepInFront agrees with ASLEEP_MS: checks 60 seconds apart stay under its 90
 * seconds, so a page that is merely hidden isn't reported as a gap. notWatched has the
 * placeholders that reportGap fills.
 */
export const anchorAlarm = defineTexts({
  toggle: ['Toggle anchor alarm', 'Alarme de mouillage'],
  title: ['Anchor Watch', 'Veille au mouillage'],
  head: ['Anchor', 'Mouillage'],
  drags: ['drags', 'chasse'],
  dragsBy: ['Anchor dragging: {{distance}} away', 'L’ancre chasse : à {{distance}}'],
  unseen: ['no position', 'pas de position'],
  dragging: ['Dragging!', 'Ça chasse !'],
  draggingBy: [
    'Anchor dragging: {{metres}} m away at {{time}}',
    'L’ancre chasse : à {{metres}} m à {{time}}',
  ],
  notification: ['Brivanta — Anchor Alarm', 'Brivanta — Alarme de mouillage'],
  draggingFar: ['Dragging! {{metres}}m from anchor.', 'Ça chasse ! À {{metres}} m de l’ancre.'],
  holding: ['Holding steady', 'L’ancre tient'],
  fixNotReported: [
    'This receiver doesn’t report when it loses its satellites',
    'Ce récepteur ne signale pas la perte de ses satellites',
  ],
  lost: ['No position: the anchor is not watched', 'Pas de position : l’ancre n’est pas surveillée'],
  noPositionFor: ['No position for {{seconds}} s', 'Pas de position depuis {{seconds}} s'],
  distance: ['Distance', 'Distance'],
  maxDist: ['Max dist.', 'Dist. max'],
  since: ['since', 'depuis'],
  radius: ['Radius', 'Rayon'],
  swingCircle: ['Swing circle (chain, depth, boat)', 'Cercle d’évitage (chaîne, profondeur, bateau)'],
  chain: ['Chain', 'Chaîne'],
  depth: ['Depth', 'Profondeur'],
  tidal: ['Tidal', 'Marnage'],
  example: ['e.g. {{metres}}', 'ex. {{metres}}'],
  untilChain: [
    'The radius is {{radius}} m until you enter the chain.',
    'Le rayon est de {{radius}} m tant que la chaîne n’est pas saisie.',
  ],
  drop: ['Drop Anchor', 'Mouiller l’ancre'],
  weigh: ['Weigh Anchor', 'Lever l’ancre'],
  weighed: ['Anchor watch ended', 'Veille au mouillage terminée'],
  noPosition: [
    'No GPS position — connect Signal K or enable location',
    'Pas de position GPS — connectez Signal K ou activez la localisation',
  ],
  noFix: [
    'Signal K is connected but gives no position: check the GPS receiver',
    'Signal K est connecté mais ne donne pas de position : vérifiez le récepteur GPS',
  ],
  notSecure: [
    'Over http the browser gives no position: connect Signal K, or open this page over https',
    'En http, le navigateur ne donne pas de position : connectez Signal K ou ouvrez cette page en https',
  ],
  refused: [
    'The browser gives this page no position: allow it in the browser’s or the device’s settings, or connect Signal K',
    'Le navigateur ne donne pas de position à cette page : autorisez-la dans les réglages du navigateur ou de l’appareil, ou connectez Signal K',
  ],
  coarse: [
    'This computer’s position is only accurate to {{accuracy}}. That isn’t enough for an anchor watch.',
    'Cet ordinateur ne connaît sa position qu’à {{accuracy}} près. C’est trop imprécis pour une veille au mouillage.',
  ],
  notSet: ['No position: no anchor watch is set.', 'Pas de position : aucune veille n’est active.'],
  notWatched: [
    'The anchor was not watched from {{from}} to {{to}}: the computer was asleep, Brivanta was closed, or the clock was changed.',
    'L’ancre n’a pas été surveillée de {{from}} à {{to}} : ordinateur endormi, Brivanta fermé ou heure modifiée.',
  ],
  keepInFront: [
    'Leave this page open in front. Behind others it checks the anchor only once a minute, and on a phone or tablet not at all: keep it plugged in.',
    'Laissez cette page ouverte au premier plan. Derrière d’autres, elle ne vérifie l’ancre qu’une fois par minute, et pas du tout sur un téléphone ou une tablette : laissez l’appareil branché.',
  ],
  unreadable: [
    'The anchor watch could not be restored: set it again.',
    'La veille au mouillage n’a pas pu être rétablie : réactivez-la.',
  ],
});

/**
 * Label and description of the safety tab, and the labels of its three parts. The description
 * names the same three parts in the same order, so a part that is added or removed changes both.
 */
export const safety = defineTexts({
  tab: ['Safety', 'Sécurité'],
  tabDesc: [
    'Watch timer, grounding and distress call',
    'Minuteur de veille, échouement et appel de détresse',
  ],
  tabWatch: ['Watch', 'Veille'],
  tabGrounding: ['Grounding', 'Échouement'],
  tabDistress: ['Distress', 'Détresse'],
});

/**
 * Wording of the watch timer that is needed outside its settings too; the phase labels and most
 * other texts of the panel are in watchPanel. notKept has the placeholders from and to, as
 * reportGap expects, and names the two causes that a long pause between checks can have. The text
 * acknowledge announces the man-overboard alarm, which holds only while autoMobOnTimeout is on:
 * without it the loud alarm just continues until a check-in. due and missed are worded as a call
 * to the watchkeeper, the second adding that nobody has answered.
 */
export const watch = defineTexts({
  notification: ['Watchkeeping alarm', 'Alarme de veille'],
  acknowledge: [
    'Tap to acknowledge — MOB auto-trigger imminent.',
    'Touchez pour confirmer — déclenchement MOB imminent.',
  ],
  title: ['Watchkeeping timer', 'Minuteur de veille'],
  disarm: ['Disarm', 'Désarmer'],
  notKept: [
    'The watchkeeping timer was stopped from {{from}} to {{to}}: the computer was asleep, or the clock was changed.',
    'Le minuteur de veille était arrêté de {{from}} à {{to}} : ordinateur endormi ou heure modifiée.',
  ],
  unreadable: [
    'The watchkeeping timer could not be restored: arm it again.',
    'Le minuteur de veille n’a pas pu être rétabli : réarmez-le.',
  ],
  stopped: ['The watchkeeping timer has stopped', 'Le minuteur de veille est arrêté'],
  armAgain: ['Arm again', 'Réarmer'],
  tapHere: ['I am on watch', 'Je veille'],
  due: ['Watchkeeper, check in', 'Veilleur, pointez'],
  missed: ['Watchkeeper, check in: nobody has answered', 'Veilleur, pointez : personne n’a répondu'],
});

/**
 * No text here claims that a distress call was made: the three that begin with written say that
 * the radio has acknowledged nothing, and partlyWritten leaves it open. notWritable, notConnected,
 * takesNothing and isReceiver have no full stop, and a small initial in French, so they fit as
 * reason after the colon in connectFailed, writeFailed and partlyWritten, which add the stop. In
 * writtenRoughly no space precedes accuracy, so its value has to begin with one. The 3 seconds in
 * sosButton and holdLonger are fixed text: if the holding time changes, both need changing in both
 * languages.
 */
export const vhfDsc = defineTexts({
  tested: [
    'Position sent. If the radio doesn’t show it, nothing has reached the radio.',
    'Position envoyée. Si la VHF ne l’affiche pas, elle n’a rien reçu.',
  ],
  noPosition: ['Position unknown', 'Position inconnue'],
  invalidMmsi: ['The MMSI must have 9 digits', 'Le MMSI doit avoir 9 chiffres'],
  noPort: ['The radio’s port hasn’t been chosen yet.', 'Le port de la VHF n’a pas encore été choisi.'],
  unplugged: [
    'The radio’s port isn’t there: plug in its cable.',
    'Le port de la VHF est absent : branchez son câble.',
  ],
  twoPorts: [
    'Two ports look like the radio’s: unplug the other one.',
    'Deux ports ressemblent à celui de la VHF : débranchez l’autre.',
  ],
  chooseRadioPort: ['Choose the radio’s port', 'Choisir le port de la VHF'],
  portInDoubt: [
    'Two serial ports look alike: choose the VHF radio’s again, or no distress call can be sent to it. Then connect the NAVTEX receiver.',
    'Deux ports série se ressemblent : choisissez de nouveau celui de la VHF, sinon aucun appel de détresse ne pourra lui être envoyé. Connectez ensuite le récepteur NAVTEX.',
  ],
  notSupported: ['This browser can’t use serial ports', 'Ce navigateur n’a pas accès aux ports série'],
  notWritable: ['Serial port is not writable', 'impossible d’écrire sur ce port série'],
  notConnected: ['Serial port not connected', 'le port série n’est pas ouvert'],
  takesNothing: ['The serial port accepts no data', 'le port série n’accepte aucune donnée'],
  isReceiver: ['The NAVTEX receiver is on this port', 'le récepteur NAVTEX est sur ce port'],
  connectFailed: ['The port did not open: {{reason}}.', 'Le port ne s’est pas ouvert : {{reason}}.'],
  writeFailed: ['Not sent to the radio: {{reason}}.', 'Non envoyé à la VHF : {{reason}}.'],
  partlyWritten: [
    'Only partly sent to the radio: {{reason}}. The call may or may not have gone out.',
    'Envoi à la VHF interrompu : {{reason}}. L’appel est peut-être parti, peut-être pas.',
  ],
  ownButton: [
    'Press the radio’s own DISTRESS button and call MAYDAY on channel 16.',
    'Appuyez sur le bouton DISTRESS de la VHF et lancez un MAYDAY sur le canal 16.',
  ],
  pressNow: [
    'Press the radio’s own DISTRESS button now, and call MAYDAY on channel 16.',
    'Appuyez maintenant sur le bouton DISTRESS de la VHF, et lancez un MAYDAY sur le canal 16.',
  ],
  notCalled: ['No call was made', 'Aucun appel n’est parti'],
  sosButton: ['Hold for 3 s: distress call', 'Maintenez 3 s : appel de détresse'],
  holdLonger: ['Hold 3 s', 'Tenir 3 s'],
  written: [
    'Sent to the radio, not acknowledged: most radios make no call for a computer. The position was {{age}} old.',
    'Envoyé à la VHF, sans accusé de réception : la plupart des VHF n’appellent pas sur ordre d’un ordinateur. La position datait de {{age}}.',
  ],
  writtenOld: [
    'Sent to the radio, not acknowledged: most radios make no call for a computer. The position was the last one known, {{age}} old. Say where you are.',
    'Envoyé à la VHF, sans accusé de réception : la plupart des VHF n’appellent pas sur ordre d’un ordinateur. La position était la dernière connue, vieille de {{age}}. Dites où vous êtes.',
  ],
  writtenRoughly: [
    'Sent to the radio, not acknowledged: most radios make no call for a computer. The position was {{age}} old and approximate:{{accuracy}}. Say where you are.',
    'Envoyé à la VHF, sans accusé de réception : la plupart des VHF n’appellent pas sur ordre d’un ordinateur. La position datait de {{age}} et était approximative :{{accuracy}}. Dites où vous êtes.',
  ],
  demonstration: [
    'In a simulation, nothing is sent to the radio',
    'En simulation, rien n’est envoyé à la VHF',
  ],
});

/**
 * The message says "may be" because standing still after moving is only a sign of grounding, as
 * groundingHelp explains; a boat that has simply stopped looks the same.
 */
export const grounding = defineTexts({
  suspected: ['The boat may be aground', 'Le bateau est peut-être échoué'],
  show: ['Show', 'Voir'],
});

/**
 * Uses the same two names, tab and tabDesc, as the group safety does, so that code showing a tab
 * can treat both groups alike.
 */
export const emergencyTab = defineTexts({
  tab: ['Emergency', 'Urgence'],
  tabDesc: [
    'Find the way with sun, stars and a watch when the instruments are dead',
    'Trouver sa route au soleil, aux étoiles et à la montre quand les instruments sont morts',
  ],
});
