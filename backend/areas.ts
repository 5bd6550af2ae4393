/** Every area of requests and switches. A new one is a new file and a line here. */
import './switches/network'
import './mall/shell'
