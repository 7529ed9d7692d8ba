export { AgentHistoryPage as default } from '@/components/chat/AgentHistoryPage';
