import { expect, test } from 'vitest';
import { loadManual, searchManual } from './manual';

/** What sailors ask, and the section that answers it. */
test.each([
  ['Weather and wind forecast', 'How do I see the weather forecast?', 'Comment voir les prévisions météo ?'],
  [
    'Find an anchorage or a harbour: the pilot guide',
    'Show me how to find anchorages',
    'Montre-moi comment trouver des mouillages',
  ],
  [
    'Plan a passage with the weather: routing by isochrones',
    'How does isochrone routing work?',
    'Comment fonctionne le routage isochrone ?',
  ],
  ['See other ships: AIS', 'What is the AIS overlay?', "Qu'est-ce que l'overlay AIS ?"],
  [
    'Plan a passage with the weather: routing by isochrones',
    'How do I plan a passage with weather?',
    'Comment planifier une traversée avec la météo ?',
  ],
  [
    'Ask the emergency handbook',
    'Show me the emergency navigation tools',
    "Montre-moi les outils de navigation d'urgence",
  ],
  ['Import a GPX file', 'How do I import a GPX route?', 'Comment importer une route GPX ?'],
  [
    'Find an anchorage or a harbour: the pilot guide',
    'What is the pilot guide?',
    "Qu'est-ce que le guide des ports ?",
  ],
  ['Switch layers on: what the chart shows', 'How do I switch a layer on?', 'Comment afficher un calque ?'],
  ['Go to a position or a place', 'How do I go to a position?', 'Comment aller à une position ?'],
  ['Find an anchorage or a harbour: the pilot guide', 'Where do I find harbours?', 'Où trouver les ports ?'],
  ['Search everything by name (Ctrl+K)', 'How do I search by name?', 'Comment rechercher par nom ?'],
  [
    'Formalities: papers, customs, flag Q, and your checklist',
    'What formalities are there in Brazil?',
    'Quelles formalités au Brésil ?',
  ],
  [
    'Add nautical charts of your own (MBTiles)',
    'How do I add my own charts?',
    'Comment ajouter mes propres cartes ?',
  ],
  [
    'Turn official electronic charts (ENC, S-57) into a chart',
    'How do I use S-57 electronic charts?',
    'Comment utiliser des cartes électroniques S-57 ?',
  ],
  [
    'Show buoys, lights, wrecks and restricted areas',
    'Where are buoys and wrecks?',
    'Où sont les bouées et les épaves ?',
  ],
  ['Use it by touch or by keyboard: shortcuts', 'Can I use the keyboard?', 'Puis-je utiliser le clavier ?'],
  [
    'Night mode: a red screen that spares your eyes',
    'How do I make the screen red at night?',
    'Comment mettre l’écran en rouge la nuit ?',
  ],
  [
    'Cross the Atlantic or another ocean: which month, which season',
    'When can I cross the Atlantic?',
    'Quand traverser l’Atlantique ?',
  ],
  ['Draw your first route: add waypoints', 'How do I draw a route?', 'Comment tracer une route ?'],
  ["Choose your boat's polar", 'Where do I choose the polar?', 'Où choisir la polaire ?'],
  [
    'Before you leave: the briefing',
    'Is there a briefing before I leave?',
    'Y a-t-il un briefing avant le départ ?',
  ],
  [
    'Weather watch: be warned of bad weather ahead',
    'Does it warn me of bad weather ahead?',
    'Peut-il me prévenir du mauvais temps ?',
  ],
  [
    'Ask about passages, harbours and formalities',
    'Can I ask about a passage?',
    'Puis-je poser une question sur une traversée ?',
  ],
  ["Your route's weather in words", 'Who puts my route in words?', 'Ma route en mots ?'],
  [
    'What wind to expect in each month: wind roses',
    'What wind can I expect in June?',
    'Quel vent attendre en juin ?',
  ],
  ["Plan the crew's watches", 'How do I plan the watches of my crew?', 'Comment planifier les quarts ?'],
  [
    'Export a route as GPX or KML for your chart plotter',
    'How do I export a route to the plotter?',
    'Comment exporter une route vers le traceur ?',
  ],
  [
    'Prepare a passage without internet',
    'What do I prepare before I lose the internet?',
    'Que préparer avant de perdre internet ?',
  ],
  [
    'Isobars, highs, lows and fronts: the weather chart',
    'Where are the fronts and isobars?',
    'Où sont les fronts et les isobares ?',
  ],
  [
    'Compare weather models side by side',
    'Can I compare weather models?',
    'Puis-je comparer les modèles météo ?',
  ],
  [
    'Satellite pictures and rain radar',
    'How do I see satellite pictures?',
    'Comment voir les images satellite ?',
  ],
  [
    'Seasonal forecast: what will the next months be like?',
    'What will the next months be like?',
    'Comment seront les prochains mois ?',
  ],
  ['Fishing: where may the fish bite?', 'Where can I go fishing?', 'Où aller à la pêche ?'],
  ['Life in the sea: which animals live here?', 'Which animals live here?', 'Quels animaux vivent ici ?'],
  ['High tide and low tide: at what time?', 'When is high tide?', 'À quelle heure est la marée haute ?'],
  [
    'Connect your instruments: Signal K, NMEA, GPS',
    'How do I connect my instruments?',
    'Comment connecter mes instruments ?',
  ],
  ['Connect a camera to look for ships', 'How do I connect a camera?', 'Comment connecter une caméra ?'],
  ['Know when to tack: laylines', 'When do I have to tack?', 'Quand dois-je virer ?'],
  [
    'Keep a logbook automatically: record the crossing',
    'How do I start the logbook?',
    'Comment démarrer le journal de bord ?',
  ],
  ['Keep the official logbook', 'What is the official logbook?', 'Qu’est-ce que le journal officiel ?'],
  [
    'Man overboard: somebody fell into the water (MOB)',
    'Man overboard! What do I do?',
    'Homme à la mer ! Que faire ?',
  ],
  [
    'Send a distress call: SOS, Mayday',
    'How do I send a distress call?',
    'Comment lancer un appel de détresse ?',
  ],
  [
    'Distress beacons: person in the water, SART, EPIRB',
    'Does it hear distress beacons?',
    'Entend-il les balises de détresse ?',
  ],
  [
    'Read the navigational warnings in force',
    'Where are the navigational warnings?',
    'Où sont les avis aux navigateurs ?',
  ],
  ['Cyclones and hurricanes', 'Where is the cyclone?', 'Où est le cyclone ?'],
  [
    'Lee shore: are you being driven onto the coast?',
    'What is a lee shore?',
    'Qu’est-ce qu’une côte sous le vent ?',
  ],
  ['Orcas: where have they met yachts?', 'Are there orcas?', 'Y a-t-il des orques ?'],
  [
    'Sargassum: floating seaweed in the tropical Atlantic',
    'Where is the sargassum?',
    'Où sont les sargasses ?',
  ],
  ['Understand a NAVTEX message', 'How do I read a NAVTEX message?', 'Comment lire un message NAVTEX ?'],
  ['Find a shelter from a gale on the way', 'Where can I shelter from a gale?', 'Où trouver un abri ?'],
  ['Is this bay sheltered from wind and swell?', 'Is this bay sheltered?', 'Cette baie est-elle abritée ?'],
  [
    'Set the anchor alarm: be woken when the anchor drags',
    'How do I set the anchor alarm?',
    'Comment régler l’alarme de mouillage ?',
  ],
  [
    'Find your position without GPS: latitude and longitude',
    'How do I find my position without GPS?',
    'Comment trouver ma position sans GPS ?',
  ],
  [
    'Alone on watch: the timer that keeps you awake',
    'I am alone on watch: can it keep me awake?',
    'Seul de quart : peut-il me garder éveillé ?',
  ],
  [
    'Does the watch go on when the program ends or the computer sleeps?',
    'What if the computer sleeps?',
    'Et si l’ordinateur dort ?',
  ],
  ['The boat has run aground: when does she float again?', 'We are aground', 'Nous sommes échoués'],
  [
    'Offline: what works at sea without a network',
    'What works without a network?',
    'Que faire sans réseau ?',
  ],
  ['Make a backup of your data', 'How do I make a backup?', 'Comment faire une sauvegarde ?'],
  [
    'Set up a web search for the AI',
    'How do I set up the web search?',
    'Comment installer la recherche web ?',
  ],
  [
    'Save the batteries: run for weeks at sea',
    'How do I save the batteries?',
    'Comment économiser les batteries ?',
  ],
  [
    'Set up the AI: a language model on your own computer',
    'How do I install a language model?',
    'Comment installer un modèle de langage ?',
  ],
])('"%s" answers "%s" and "%s"', async (section, english, french) => {
  const [en, fr] = [await loadManual('en'), await loadManual('fr')];
  const [inEnglish] = await searchManual(english, 'en');
  const [inFrench] = await searchManual(french, 'fr');
  expect(inEnglish?.section).toBe(section);
  expect(en[fr.findIndex(({ id }) => id === inFrench?.id)]?.section).toBe(section);
});
