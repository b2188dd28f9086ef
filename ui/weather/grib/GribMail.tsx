/*
 * Composes the text of a SailDocs request and offers it for copying or for the mail program. The
 * section keeps the chosen preset's id and the request itself as two states that its handlers set
 * together, and the text is built anew from the request at each render. The rows for model,
 * resolution and parameters appear only for the custom choice. The budget section uses the same
 * text view for a request of its own.
 */
import { Button } from '@mantine/core';
import { Check, Copy, Mail } from 'lucide-react';
import { useState } from 'react';
import type { Box } from '../../../common/sphere';
import { useText } from '../../core/i18n/texts';
import kit from '../../core/kit/kit.module.css';
import { ChoiceChip } from '../../core/kit/signals';
import { useCopy } from '../../core/kit/useCopy';
import { service } from '../../core/net/services';
import { ChoiceRow } from '../ChoiceRow';
import styles from '../weather.module.css';
import {
  buildSailDocsRequest,
  SAILDOCS_DEFAULT_REQUEST,
  SAILDOCS_MODELS,
  SAILDOCS_PARAMS,
  SAILDOCS_PRESETS,
  SAILDOCS_RESOLUTIONS,
  type SailDocsRequest,
  sailDocsMailtoUrl,
} from './download/gribRequest';
import gribStyles from './grib.module.css';
import { NoArea } from './NoArea';
import { gribMail } from './texts';

/** The text of a request by e-mail, with buttons to copy and to send it. */
export function GribRequestText({ text }: { text: string }) {
  const t = useText();
  const { copied, copy } = useCopy();
  // Without a configured address the mail button is left out; the text can still be copied.
  const address = service('gribMail').url;
  return (
    <>
      <pre className={gribStyles.request}>{text}</pre>
      <div className={styles.choices}>
        <Button leftSection={copied ? <Check size={16} /> : <Copy size={16} />} onClick={() => copy(text)}>
          {t(copied ? gribMail.copied : gribMail.copy)}
        </Button>
        {address && (
          <Button component="a" href={sailDocsMailtoUrl(address, text)} leftSection={<Mail size={16} />}>
            {t(gribMail.open)}
          </Button>
        )}
      </div>
    </>
  );
}

/**
 * Must equal the id of the custom entry in the preset list: the choice rows open only for this id,
 * and its chip is marked only if the two agree.
 */
const CUSTOM = 'custom';

/** Builds an e-mail to SailDocs, which answers with a GRIB file: for satellite links that carry nothing but mail. */
export function SailDocsRequestSection({ bounds }: { bounds: Box | null }) {
  const t = useText();
  // Nothing derives the id from the request or the reverse, so this starting id and the default
  // request below have to be kept in agreement.
  const [chosen, setChosen] = useState('offshore');
  const [request, setRequest] = useState(SAILDOCS_DEFAULT_REQUEST);
  if (!bounds) return <NoArea noRoute={gribMail.noRoute} />;

  // A preset without a request keeps the present model, resolution and parameters, so that the
  // user adapts what was chosen last. Only the steps go back to the default, as no row lets the
  // user edit them.
  const choose = (id: string, preset: SailDocsRequest | null) => {
    setChosen(id);
    if (preset) setRequest(preset);
    else setRequest({ ...request, steps: SAILDOCS_DEFAULT_REQUEST.steps });
  };
  // Any edit moves the choice to custom, since the request no longer matches a preset. `part` is
  // spread last so that it wins over the old values. The steps are reset here too, so those of a
  // preset don't linger unseen in a custom request.
  const change = (part: Partial<SailDocsRequest>) => {
    setChosen(CUSTOM);
    setRequest({ ...request, steps: SAILDOCS_DEFAULT_REQUEST.steps, ...part });
  };
  // Gives a new array and leaves the one in state untouched. Removing a from a, b gives b; adding
  // it again gives b, a, so the order follows the clicks.
  const toggledParams = (param: (typeof SAILDOCS_PARAMS)[number]) =>
    request.params.includes(param)
      ? request.params.filter((selectedParam) => selectedParam !== param)
      : [...request.params, param];
  return (
    <div className={styles.rows}>
      <div className={styles.choices}>
        {SAILDOCS_PRESETS.map(({ id, label, request: preset }) => (
          <ChoiceChip key={id} chosen={id === chosen} onChoose={() => choose(id, preset)}>
            {t(label)}
          </ChoiceChip>
        ))}
      </div>
      {chosen === CUSTOM && (
        <>
          <ChoiceRow label={t(gribMail.model)}>
            {SAILDOCS_MODELS.map((model) => (
              <ChoiceChip key={model} chosen={model === request.model} onChoose={() => change({ model })}>
                {model}
              </ChoiceChip>
            ))}
          </ChoiceRow>
          <ChoiceRow label={t(gribMail.resolution)}>
            {SAILDOCS_RESOLUTIONS.map((resolution) => (
              <ChoiceChip
                key={resolution}
                chosen={resolution === request.resolution}
                onChoose={() => change({ resolution })}
              >
                {resolution}°
              </ChoiceChip>
            ))}
          </ChoiceRow>
          <ChoiceRow label={t(gribMail.params)}>
            {SAILDOCS_PARAMS.map((param) => (
              <ChoiceChip
                key={param}
                chosen={request.params.includes(param)}
                onChoose={() => change({ params: toggledParams(param) })}
              >
                {param}
              </ChoiceChip>
            ))}
          </ChoiceRow>
        </>
      )}
      <GribRequestText text={buildSailDocsRequest(bounds, request)} />
      <span className={kit.soft}>{t(gribMail.how, { address: service('gribMail').url })}</span>
    </div>
  );
}
