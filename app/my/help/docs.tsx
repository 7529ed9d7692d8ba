import { HelpDocsHomePanel } from '@/components/help/HelpDocsPanel';
import { Screen } from '@/components/ui';

export default function DocsScreen() {
  return (
    <Screen title="帮助中心">
      <HelpDocsHomePanel />
    </Screen>
  );
}
