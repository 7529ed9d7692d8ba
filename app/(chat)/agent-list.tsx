export { AgentListPage as default } from '@/components/chat/AgentListPage';
