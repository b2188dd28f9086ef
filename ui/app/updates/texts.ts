/*
 * Holds the update notice's wording. The first three keys equal the step names by which
 * `UpdateNotice` finds its title.
 */
import { defineTexts } from '../../core/i18n/texts';

export const update = defineTexts({
  available: ['Update available', 'Mise à jour disponible'],
  downloading: ['Downloading…', 'Téléchargement…'],
  failed: ['Update failed', 'Échec de la mise à jour'],
  install: ['Install', 'Installer'],
  later: ['Later', 'Plus tard'],
  retry: ['Retry', 'Réessayer'],
});
