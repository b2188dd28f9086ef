/*
 * Checks that the manual's search puts the right section first for everyday questions in English
 * and French. A table row holds the expected section, then the English and the French question;
 * `bestMatch` runs the search and writes its first result as a page and a section number, which
 * the test compares with the row. The search runs on the pages that `loadManual` loads, so moving
 * or inserting a section in a page changes the numbers expected here. One label serves both
 * languages, so the two versions of a page need the same name and the same order of sections.
 */
import { expect, test } from 'vitest';
import { discoveryStarters } from '../discovery/discoveryTexts';
import { loadManual, searchManual } from './manual';

/** The best match for a question: "weather/30-forecast 2" is the second section of that page. */
async function bestMatch(question: string, language: 'en' | 'fr'): Promise<string> {
  const [match] = await searchManual(question, language);
  // The filter keeps the order of `readManual`, which within a page is that of its "## " headings,
  // so a position in this list is the section's number on the page. `page` includes the folder,
  // which keeps pages with the same number apart, such as "geo/44-climate" and
  // "sealife/44-sea-life". Without a match the list is empty, because no section has an undefined
  // page.
  const sections = (await loadManual(language)).filter(({ page }) => page === match?.page);
  // Sections are compared by `id` and not as objects: `loadManual` parses the pages again at each
  // call, while the cached index still returns the objects of the call that built it. The numbers
  // begin at 1, so index 2 becomes "3". Without a match, `findIndex` gives -1 and the result is
  // "undefined 0", which equals no row's label, so the test fails with a readable message. Two
  // equal headings on one page would share an id, and the first would be reported.
  return `${match?.page} ${sections.findIndex(({ id }) => id === match?.id) + 1}`;
}

/** The most common questions, and one for each feature. */
test.each([
  ['weather/30-forecast 1', ...discoveryStarters.weather],
  ['harbours/12-harbours 1', ...discoveryStarters.anchorages],
  ['routing/23-weather-routing 1', ...discoveryStarters.isochrone],
  ['traffic/52-ships 1', ...discoveryStarters.ais],
  ['routing/23-weather-routing 1', ...discoveryStarters.passage],
  ['safety/65-emergency 1', ...discoveryStarters.emergency],
  ['planning/21-files-and-plotter 1', ...discoveryStarters.gpx],
  ['harbours/12-harbours 1', ...discoveryStarters.seaseek],
  ['app/10-chart 2', 'How do I switch a layer on?', 'Comment afficher un calque ?'],
  ['app/10-chart 6', 'How do I go to a position?', 'Comment aller à une position ?'],
  ['harbours/12-harbours 1', 'Where do I find harbours?', 'Où trouver les ports ?'],
  ['app/10-chart 8', 'How do I search by name?', 'Comment rechercher par nom ?'],
  ['countries/71-countries 3', 'What formalities are there in Brazil?', 'Quelles formalités au Brésil ?'],
  ['charts/14-own-charts 1', 'How do I add my own charts?', 'Comment ajouter mes propres cartes ?'],
  [
    'charts/15-official-charts 1',
    'How do I use S-57 electronic charts?',
    'Comment utiliser des cartes électroniques S-57 ?',
  ],
  ['charts/15-official-charts 4', 'Where are buoys and wrecks?', 'Où sont les bouées et les épaves ?'],
  ['app/02-window 6', 'Can I use the keyboard?', 'Puis-je utiliser le clavier ?'],
  [
    'app/90-settings 5',
    'How do I make the screen red at night?',
    'Comment mettre l’écran en rouge la nuit ?',
  ],
  ['catalogue/70-passages 1', 'When can I cross the Atlantic?', 'Quand traverser l’Atlantique ?'],
  ['app/01-first-steps 3', 'How do I draw a route?', 'Comment tracer une route ?'],
  ['routing/22-polar 1', 'Where do I choose the polar?', 'Où choisir la polaire ?'],
  ['briefing/26-briefing 1', 'Is there a briefing before I leave?', 'Y a-t-il un briefing avant le départ ?'],
  [
    'weather/34-route-weather 1',
    'Does it warn me of bad weather ahead?',
    'Peut-il me prévenir du mauvais temps ?',
  ],
  ['agent/72-agent 1', 'Can I ask about a passage?', 'Puis-je poser une question sur une traversée ?'],
  ['agent/72-agent 4', 'Can it describe my route in words?', 'Peut-il décrire ma route en mots ?'],
  ['geo/44-climate 1', 'What wind can I expect in June?', 'Quel vent attendre en juin ?'],
  ['safety/63-watch 2', 'How do I plan the watches of my crew?', 'Comment planifier les quarts ?'],
  [
    'planning/21-files-and-plotter 2',
    'How do I export a route to the plotter?',
    'Comment exporter une route vers le traceur ?',
  ],
  [
    'offline/91-offline 1',
    'What do I prepare before I lose the internet?',
    'Que préparer avant de perdre internet ?',
  ],
  ['weather/33-weather-chart 1', 'Where are the fronts and isobars?', 'Où sont les fronts et les isobares ?'],
  ['weather/32-models 2', 'Can I compare weather models?', 'Puis-je comparer les modèles météo ?'],
  ['weather/33-weather-chart 4', 'How do I see satellite pictures?', 'Comment voir les images satellite ?'],
  ['climate/42-climate 1', 'What will the next months be like?', 'Comment seront les prochains mois ?'],
  ['sealife/44-sea-life 1', 'Where can I go fishing?', 'Où aller à la pêche ?'],
  ['sealife/44-sea-life 2', 'Which animals live here?', 'Quels animaux vivent ici ?'],
  ['ocean/40-tides 1', 'When is high tide?', 'À quelle heure est la marée haute ?'],
  ['onboard/50-instruments 1', 'How do I connect my instruments?', 'Comment connecter mes instruments ?'],
  ['onboard/50-instruments 8', 'tack with the pypilot', 'virer avec le pypilot'],
  ['onboard/50-instruments 9', 'Where is my boat?', 'Où est mon bateau ?'],
  ['lookout/53-camera 1', 'How do I connect a camera?', 'Comment connecter une caméra ?'],
  ['course/54-course 1', 'When do I have to tack?', 'Quand dois-je virer ?'],
  ['logbook/56-logbook 1', 'How do I start the logbook?', 'Comment démarrer le journal de bord ?'],
  ['logbook/56-logbook 5', 'What is the official logbook?', 'Qu’est-ce que le journal de bord officiel ?'],
  ['safety/60-man-overboard 1', 'Man overboard! What do I do?', 'Homme à la mer ! Que faire ?'],
  ['safety/62-distress 2', 'How do I send a distress call?', 'Comment lancer un appel de détresse ?'],
  ['traffic/52-ships 5', 'Does it hear distress beacons?', 'Entend-il les balises de détresse ?'],
  ['warnings/67-warnings 1', 'Where are the navigational warnings?', 'Où sont les avis aux navigateurs ?'],
  ['hazards/69-hazards 1', 'Where is the cyclone?', 'Où est le cyclone ?'],
  ['hazards/69-hazards 2', 'What is a lee shore?', 'Qu’est-ce qu’une côte sous le vent ?'],
  ['hazards/69-hazards 4', 'Are there orcas?', 'Y a-t-il des orques ?'],
  ['hazards/69-hazards 5', 'Where is the sargassum?', 'Où sont les sargasses ?'],
  ['warnings/67-warnings 2', 'How do I read a NAVTEX message?', 'Comment lire un message NAVTEX ?'],
  ['shelter/68-shelter 1', 'Where can I shelter from a gale?', 'Où trouver un abri ?'],
  ['shelter/68-shelter 5', 'Is this bay sheltered?', 'Cette baie est-elle abritée ?'],
  ['safety/61-anchor 1', 'How do I set the anchor alarm?', 'Comment régler l’alarme de mouillage ?'],
  [
    'safety/65-emergency 2',
    'How do I find my position without GPS?',
    'Comment trouver ma position sans GPS ?',
  ],
  [
    'safety/63-watch 1',
    'I am alone on watch: can it keep me awake?',
    'Seul de quart : peut-il me garder éveillé ?',
  ],
  ['safety/66-interruptions 1', 'What if the computer sleeps?', 'Et si l’ordinateur dort ?'],
  ['safety/64-aground 1', 'We are aground', 'Nous sommes échoués'],
  ['offline/91-offline 2', 'What works without a network?', 'Que faire sans réseau ?'],
  ['app/92-backup 1', 'How do I make a backup?', 'Comment faire une sauvegarde ?'],
  ['core/94-language-model 4', 'How do I set up the web search?', 'Comment installer la recherche web ?'],
  ['app/90-settings 6', 'How do I save the batteries?', 'Comment économiser les batteries ?'],
  [
    'core/94-language-model 1',
    'How do I install a language model?',
    'Comment installer un modèle de langage ?',
  ],
  // Questions in other words than those of the manual's text.
  [
    'app/01-first-steps 3',
    'I want to sail from Brest to the Azores',
    'Je veux aller de Brest aux Açores, comment je fais ?',
  ],
  ['planning/20-routes 3', 'my route goes over an island', 'ma route passe sur une île'],
  ['routing/24-departure 1', 'best day to leave for the Azores', 'quel est le meilleur jour pour partir'],
  ['harbours/12-harbours 1', 'What is Sea-Seek?', "Qu'est-ce que Sea-Seek ?"],
  ['onboard/50-instruments 10', 'man overboard drill', 's’entraîner à récupérer un homme à la mer'],
  ['traffic/52-ships 1', 'How do I see the boats around me?', 'voir les bateaux autour de moi'],
  ['onboard/50-instruments 2', 'how full are my batteries', 'état des batteries'],
  ['countries/71-countries 3', 'do I need a visa', 'faut-il un visa'],
  ['safety/65-emergency 2', 'noon sight', 'la méridienne'],
  ['core/60-alarms 1', 'how to turn off the alarm sound', 'arrêter l’alarme'],
  ['app/90-settings 7', 'feet instead of metres', 'avoir des pieds au lieu des mètres'],
])('section %s answers "%s" and "%s"', async (section, english, french) => {
  // The first row that searches a language builds its index, and later rows reuse it. If this line
  // fails, the French question of the row isn't tried.
  expect(await bestMatch(english, 'en')).toBe(section);
  // The French search has its own pages and index, so a change to the English text can't affect
  // it. The stop words of both languages are removed from either question: "Comment mettre l’écran
  // en rouge la nuit ?" loses "mettre". When the index finds nothing, titles are compared as slugs
  // without accents, so "Où est mon bateau ?" is looked for as "ou-est-mon-bateau".
  expect(await bestMatch(french, 'fr')).toBe(section);
});
