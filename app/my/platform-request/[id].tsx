import { RequestDetail } from '@/components/requests/RequestDetail';
import { Missing, Screen } from '@/components/ui';
import { useIdParam } from '@/lib/route-params';

export default function PlatformRequestDetailScreen() {
  const id = useIdParam('id');
  if (id) return <RequestDetail key={id} id={id} />;
  return (
    <Screen title="需求详情">
      <Missing title="记录不存在或无权查看" />
    </Screen>
  );
}
