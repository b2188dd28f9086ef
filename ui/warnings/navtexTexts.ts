/*
 * Supplies the wording of the NAVTEX panel in English and French as one table built by
 * defineTexts. The store and the picture reader refer to entries by key: clearing the history
 * passes the "cleared" entry to the undo offer, and a failed reading puts an entry into the
 * picture state. They hand over the whole entry and not a finished string, so neither of them has
 * to know the language.
 */
import { defineTexts } from '../core/i18n/texts';

/**
 * Each entry is a pair, English first and French second, so swapping the two would show the wrong
 * language. A name in double braces must be the same in both wordings and match the key that the
 * caller supplies: readNavtexImage stores ocrFailed together with a value called "reason". The
 * placeholder is the same in both languages because it shows the form of a message, from ZCZC to
 * NNNN, which isn't translated.
 */
export const navtex = defineTexts({
  pasteMessage: ['Paste NAVTEX message', 'Coller un message NAVTEX'],
  sample: ['Sample', 'Exemple'],
  decode: ['Decode', 'Décoder'],
  history: ['History', 'Historique'],
  noHistory: ['No decoded messages yet', 'Aucun message décodé'],
  clearHistory: ['Clear history', 'Effacer l’historique'],
  cleared: ['NAVTEX history cleared', 'Historique NAVTEX effacé'],
  placeholder: [
    'ZCZC AB12\n251400 UTC MAR\nNAVAREA II\n...\nNNNN',
    'ZCZC AB12\n251400 UTC MAR\nNAVAREA II\n...\nNNNN',
  ],
  translation: ['Translation', 'Traduction'],
  asSent: ['Not in English: shown as it was sent', 'Pas en anglais : affiché tel quel'],
  copy: ['Copy', 'Copier'],
  copied: ['Copied', 'Copié'],
  coordinates: ['Coordinates', 'Coordonnées'],
  detectedZones: ['Maritime zones', 'Zones maritimes'],
  flyTo: ['Go to', 'Aller à'],
  station: ['Station {{letter}}', 'Station {{letter}}'],
  emptyState: [
    'Paste a raw NAVTEX message above and click Decode to translate abbreviations, extract coordinates, and identify maritime zones.',
    'Collez ci-dessus un message NAVTEX brut et cliquez sur Décoder pour traduire les abréviations, extraire les coordonnées et repérer les zones maritimes.',
  ],
  uploadImage: [
    'Upload photo or screenshot of NAVTEX screen',
    'Charger une photo ou une capture de l’écran NAVTEX',
  ],
  ocrProcessing: ['Reading image (OCR)...', 'Lecture de l’image (OCR)...'],
  ocrComplete: ['Text extracted from image', 'Texte extrait de l’image'],
  ocrFailed: ['The picture could not be read: {{reason}}', 'Image illisible : {{reason}}'],
  ocrNothing: [
    'No text was found in the picture. Take it closer, straight on and without glare.',
    'Aucun texte trouvé dans l’image. Photographiez de plus près, bien en face et sans reflet.',
  ],
  checkFigures: ['read from a picture: check the figures', 'lu sur une image : vérifiez les chiffres'],
  serialConnect: ['Connect USB NAVTEX receiver', 'Connecter un récepteur NAVTEX USB'],
  serialDisconnect: ['Disconnect receiver', 'Déconnecter le récepteur'],
  receiving: ['Receiving', 'Réception'],
  connected: ['Receiver connected, waiting for a message', 'Récepteur connecté, en attente d’un message'],
  lost: [
    'The NAVTEX receiver doesn’t answer: no message is being received. Check its cable, or connect it again.',
    'Le récepteur NAVTEX ne répond plus : aucun message n’est reçu. Vérifiez son câble, ou reconnectez-le.',
  ],
  isRadio: [
    'That is the port of the VHF radio. Choose the receiver’s.',
    'C’est le port de la VHF. Choisissez celui du récepteur.',
  ],
  notOpened: [
    'The receiver’s port did not open: {{reason}}',
    'Le port du récepteur ne s’est pas ouvert : {{reason}}',
  ],
  original: ['As it was sent', 'Texte reçu'],
});
