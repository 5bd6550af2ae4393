import type { AgentLevel, QualifiedMember } from './api/members'

/** The levels of the agent programme, from the first on. */
export const levelTexts: readonly string[] = ['社区经理', '加盟店', '合伙人']

/** Nothing for who has no level yet. */
export const levelText = (level: AgentLevel | undefined) => levelTexts[Number(level) - 1]

/** Two fields may name a member's level: the higher one counts. */
export const levelOfMember = ({ agent_type, agent, qtys = '' }: QualifiedMember) =>
  levelText(Math.max(Number(agent_type) || 0, Number(agent) || 0) as AgentLevel) ?? qtys
