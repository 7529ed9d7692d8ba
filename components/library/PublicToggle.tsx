/*
 * Draws the public switch, or a spinner in its place while saving, so that it can't be pressed
 * twice.
 */
import { Spinner, Toggle } from '@/components/ui';
import type { FolderPublicSwitch } from '@/lib/library/use-public-switch';

type Props = Omit<FolderPublicSwitch, 'warning' | 'status'> & { color: string; knob?: string };

export const PublicToggle = ({ saving, color, knob, ...toggle }: Props) =>
  saving ? (
    <Spinner color={knob ?? color} />
  ) : (
    <Toggle label="公开到学习广场" color={color} knob={knob} {...toggle} />
  );
