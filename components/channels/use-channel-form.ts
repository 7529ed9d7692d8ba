import { useRef, useState } from 'react';
import type { ChannelForm } from '@/lib/channels/settings';
import { useUnsaved } from '@/lib/use-unsaved';

export type FormProps = {
  form: ChannelForm;
  /** What the form is by the time it is asked, as after a search. */
  latest: () => ChannelForm;
  onChange: (change: Partial<ChannelForm>) => void;
};

/** The form of a channel, which keeps what is typed until it has been sent. */
export function useChannelForm(name: string, begin: () => ChannelForm) {
  const { changed, keep, letGo } = useUnsaved<ChannelForm>(name);
  const [beginning] = useState(begin);
  const form = changed ?? beginning;
  const typed = useRef<ChannelForm>(null);
  const latest = () => typed.current ?? form;
  const fields: FormProps = {
    form,
    latest,
    onChange(change) {
      typed.current = { ...latest(), ...change };
      keep(typed.current);
    },
  };
  return { fields, isChanged: Boolean(changed), letGo };
}
